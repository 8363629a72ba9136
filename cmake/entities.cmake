# The 2,125 characters that HTML has names for, as rows of a C++ table. Python's library knows them.
execute_process(COMMAND ${Python3_EXECUTABLE} -c [=[
from html.entities import html5
for name in sorted(name[:-1] for name in html5 if name.endswith(";")):
    print('{"%s", "%s"},' % (name, "".join("\\x%02x" % byte for byte in html5[name + ";"].encode())))
]=] OUTPUT_VARIABLE rows COMMAND_ERROR_IS_FATAL ANY)
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/generated/html_entities.inc CONTENT "@rows@" @ONLY)
target_include_directories(markdown PRIVATE ${PROJECT_BINARY_DIR}/generated)
