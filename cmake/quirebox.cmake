# How everything is built; the CMakeLists.txt files only say what.
set(CMAKE_CXX_STANDARD 23)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_CXX_VISIBILITY_PRESET hidden)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

option(QUIREBOX_CHECKED "Build with the address and undefined-behaviour sanitizers, and the C++ tests" OFF)
option(QUIREBOX_FUZZ "Build the targets for libFuzzer" OFF)
option(QUIREBOX_WERROR "Take warnings for errors. Not for those who only install, perhaps with a newer compiler" ON)

# Records are made with the fields that matter: Paragraph{.runs = ...}.
# Descriptions hold the offsets of members of every type; g++ and clang support that.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Wno-invalid-offsetof)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  # g++ 12 sees an overlap in every "text" + std::string (its bug 105651).
  add_compile_options($<$<BOOL:${QUIREBOX_WERROR}>:-Werror> -Wno-restrict)
endif()

# A mistake of ours in the face of a hostile file ends the process rather than handing it over.
add_compile_options(-fstack-protector-strong)
add_compile_definitions(_GLIBCXX_ASSERTIONS $<$<CONFIG:Release>:_FORTIFY_SOURCE=2>)
add_link_options(LINKER:-z,relro,-z,now)

if(QUIREBOX_CHECKED)
  # The address sanitizer finds a bad pointer when it is used. Testing pointers at every step besides, and full debug
  # information, would make the document model compile four times as long.
  add_compile_options(-g1 -fsanitize=address,undefined -fno-sanitize=null,alignment,object-size,vptr
                      -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()

find_package(PkgConfig REQUIRED)
foreach(package libutf8proc libdeflate libcrypto yaml-0.1 md4c
                cairo-ft cairo-pdf harfbuzz libjpeg libpng libwebp)
  pkg_check_modules(${package} REQUIRED IMPORTED_TARGET ${package})
endforeach()

# quirebox_folder(name USES ...): the sources of src/name, subfolders included, as one library.
function(quirebox_folder name)
  cmake_parse_arguments(FOLDER "" "" "USES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${name}/*.cpp)
  if(sources)
    add_library(${name} STATIC ${sources})
    set(scope PUBLIC)
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${name} ${scope} ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} ${scope} ${FOLDER_USES})
endfunction()

# quirebox_program(file USES ...): one program from one source file, named like it.
function(quirebox_program file)
  cmake_parse_arguments(PROGRAM "" "" "USES" ${ARGN})
  get_filename_component(name ${file} NAME_WE)
  add_executable(${name} ${file})
  target_link_libraries(${name} PRIVATE ${PROGRAM_USES})
endfunction()
