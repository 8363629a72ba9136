"""The boundary between Python and C++: what the module offers, and how calls enter and leave it."""
import json
import pickle
import subprocess
import sys
import sysconfig
import threading
import time
from concurrent.futures import ThreadPoolExecutor
from functools import partial

import pytest
from packages import QUERIES, SAMPLES, cell, field, package, paragraph, table

import quirebox._quirebox as module
from quirebox.errors import QuireboxError

# Programs depend on these signatures and on the order of `__all__`.
FUNCTIONS = """\
convert_hwp5(data, /, *, carry_layout_cache=False): Converts a legacy HWP5 binary to HWPX.
to_pdf(data, /, *, font_dirs=..., discovery="explicit", degraded=False, partial_cache_reject=False): Renders a document to PDF.
delete_para(data, /, *, section, indexes): Deletes paragraphs by index.
fill(data, /, *, values): Fills click-here fields by name.
insert_para(data, /, *, section, anchor, text, before=False): Inserts paragraphs next to an anchor paragraph.
restyle(data, /, *, preset): Rebinds a document's fonts onto a style preset.
set_cell(data, /, *, table=None, at=None, right_of=None, below=None, text=None, specs=None): Replaces the text of one table cell, or of a batch of them.
stamp(data, /, *, request, manifest=True): Applies an approved stamp map, all or nothing.
export_section(data, /, *, section, styles=True): Exports one section as the JSON tree `patch` takes back.
from_json(text, /, *, base=None): Builds a document from the JSON tree `to_json` produces.
patch(data, /, *, section, patch): Replaces one section of a document with an edited JSON tree.
to_json(data, /, *, styles=True): Exports a document as the editable JSON tree.
convert_md(text, /, *, preset="default", base_dir=None): Builds a document from Markdown.
to_md(data, /, *, mode="styled"): Exports a document as Markdown.
diff(base, /, *, revised): Compares two documents on both the Core-structure and ZIP-entry channels.
fields(data, /): Lists the click-here fields of a document.
inspect(data, /, *, styles=False): Counts the structure of a document.
outline(data, /): Lists the headings of a document in reading order.
read(data, /, *, section=None, paras=None, table=None, field=None): Reads one addressable part of a document.
stamp_plan(data, /): Enumerates the stamp candidates a document offers.
validate(data, /): Checks a document against the Core invariants.
schema(*, kind="document"): Returns the JSON schema of one exchange payload.
templates(): Lists the style presets that ship with the library.
""".splitlines()


def test_functions_are_offered_as_promised():
    *names, last = module.__all__
    offered = [getattr(module, name) for name in names]
    lines = [f"{f.__name__}{f.__text_signature__}: {f.__doc__.splitlines()[0]}" for f in offered]
    assert lines == FUNCTIONS
    assert last == "MAX_FILE_SIZE" and module.MAX_FILE_SIZE == 100 * 1024 * 1024


def test_the_module_loads_into_one_python_and_shares_nothing_with_other_modules():
    assert module.__file__.endswith(sysconfig.get_config_var("EXT_SUFFIX"))
    symbols = subprocess.check_output(["nm", "--dynamic", "--defined-only", "--just-symbols", module.__file__])
    assert symbols.split() == [b"PyInit__quirebox"]


@pytest.mark.parametrize(
    "call, error, message, note",
    [
        (lambda: module.schema("document"), TypeError, "schema() takes 0 positional arguments but 1 was given", None),
        (lambda: module.schema(sort=1), TypeError, "schema() got an unexpected keyword argument 'sort'", None),
        (lambda: module.schema(kind=None), TypeError, "expected str, not NoneType", "while processing 'kind'"),
        (lambda: module.schema(kind="\ud800"), UnicodeEncodeError, "surrogates not allowed", "while processing 'kind'"),
        (lambda: module.read(b"", section=-1), OverflowError, "negative", "while processing 'section'"),
        (lambda: module.read(b"", section="0"), TypeError, "'str' object", "while processing 'section'"),
        (lambda: module.read(b"", paras=3), TypeError, "expected str, not int", "while processing 'paras'"),
        (lambda: module.fill(b"", values=[("a", "b")]), TypeError, "expected dict", "while processing 'values'"),
        (lambda: module.fill(b"", values={"a": 1}), TypeError, "expected str, not int", "while processing 'values'"),
        (lambda: module.delete_para(b"", section=0, indexes="12"), TypeError, "not str", "while processing 'indexes'"),
        (lambda: module.delete_para(b"", section=0, indexes={1}), TypeError, "Sequence", "while processing 'indexes'"),
        (lambda: module.delete_para(b"", section=0, indexes=[-1]), OverflowError, "", "while processing 'indexes'"),
    ],
)
def test_wrong_arguments(call, error, message, note):
    with pytest.raises(error) as caught:
        call()
    assert message in str(caught.value)
    assert getattr(caught.value, "__notes__", [None]) == [note]


def test_failed_operations_raise_quirebox_error(monkeypatch):
    with pytest.raises(QuireboxError) as caught:
        module.schema(kind="Document")
    error = caught.value
    assert (error.code, error.hint, error.details, error.diagnostics) == ("INVALID_INPUT", None, None, None)
    assert error.message == (
        "invalid input: unknown schema type 'Document' — available types: document, exported-document, exported-section"
    )
    assert vars(pickle.loads(pickle.dumps(error))) == vars(error)  # so that it leaves a worker process

    with pytest.raises(QuireboxError, match="available types"):
        module.schema(kind="a\0b")  # does not end the message

    monkeypatch.delattr("quirebox.errors.QuireboxError")
    with pytest.raises(AttributeError):
        module.schema(kind="Document")


def test_daemon_threads_do_not_disturb_the_exit():
    script = """
import threading, time, quirebox._quirebox as module
def work():
    while True: module.schema()
for _ in range(4): threading.Thread(target=work, daemon=True).start()
time.sleep(0.2)
"""
    for _ in range(3):
        assert subprocess.run([sys.executable, "-c", script], capture_output=True).stderr == b""


def calls(document):
    """All that can be done with a document, without the interpreter lock for most of the time."""
    text = json.dumps(module.to_json(document)["document"])
    queries = {name: partial(query, document) for name, query in QUERIES.items()}
    return queries | {"from_json": partial(module.from_json, text, base=document)}


def test_other_threads_run_while_a_function_works():
    done = False

    def run():
        while not done:
            pass

    def share(work):
        """The processor time of the other thread meanwhile, as a part of this one's: a busy machine slows down both."""
        start = time.clock_gettime(clock), time.thread_time()
        work()
        return (time.clock_gettime(clock) - start[0]) / (time.thread_time() - start[1])

    # Much to read, and few Python objects to make of it.
    work = calls(package(paragraph("line<hp:lineBreak/>" * 100) * 3000))
    interval = sys.getswitchinterval()
    sys.setswitchinterval(1e-3)
    other = threading.Thread(target=run)
    other.start()
    clock = time.pthread_getcpuclockid(other.ident)
    try:
        shares = {name: share(call) for name, call in work.items()}
    finally:
        done = True
        other.join()
        sys.setswitchinterval(interval)
    assert {name: share for name, share in shares.items() if share < 0.2} == {}


def test_threads_do_not_disturb_one_another():
    form = package(paragraph("a", field("b", name="c")) + paragraph(table([cell("d", rows=2), "e"], ["f"])))
    work = [call for data in [form, *(path.read_bytes() for path in SAMPLES)] for call in calls(data).values()]
    expected = [call() for call in work]
    with ThreadPoolExecutor(8) as threads:
        assert list(threads.map(lambda call: call(), work * 5)) == expected * 5
