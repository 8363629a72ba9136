"""What a server asks of every function: that it does not end the process, beside other threads and with little room."""
import ctypes
import io
import multiprocessing
import os
import resource
import signal
import sys
import threading
import zipfile
from concurrent.futures import ThreadPoolExecutor
from contextlib import suppress
from pathlib import Path

import pages
import pytest
from packages import HWP5_SAMPLES, cell, field, package, paragraph, sublist, table, text_box
from test_hostile import ALL_QUERIES, FORM
from test_to_pdf import PICTURES, SQUARE, png

import quirebox
from quirebox import QuireboxError

without_sanitizers = pytest.mark.skipif("ASAN_OPTIONS" in os.environ, reason="the sanitizers need room of their own")

# Each takes a package. A new function gets a line here.
CALLS = ALL_QUERIES | {
    "schema": lambda data: quirebox.schema(),
    "to_md": lambda data: [quirebox.to_md(data, mode=mode) for mode in ("styled", "lossy")],
    "convert_md": lambda data: quirebox.convert_md(quirebox.to_md(data, mode="lossless")[0]),
}


def call_all(document):
    for call in CALLS.values():
        with suppress(QuireboxError):
            call(document)


def survives(work):
    """In a new process, where each library is used for the first time."""
    process = multiprocessing.get_context("spawn").Process(target=work)
    process.start()
    process.join()
    return process.exitcode == 0


def in_thread(work, *arguments):
    with ThreadPoolExecutor(1) as thread:
        thread.submit(work, *arguments).result()


# ---- The environment


def take_environment_away():
    ctypes.c_void_p.in_dll(ctypes.CDLL(None), "environ").value = 1  # fatal to all who look


def call_without_environment():
    files = [path.read_bytes() for path in HWP5_SAMPLES if "version-3" not in path.name]
    take_environment_away()
    call_all(FORM)
    for file in files:
        quirebox.convert_hwp5(file, carry_layout_cache=True)
    os._exit(0)


def test_no_function_reads_the_environment():
    """Another thread may be changing it. Whoever asks the C library for the time zone reads it, too."""
    assert survives(call_without_environment)


def render_without_environment():
    files = {f"BinData/{number}.bin": file for number, file in enumerate(PICTURES.values())}
    last_page = pages.para("a 가 漢", *(pages.picture(number, SQUARE) for number in range(len(files))))
    header = pages.styles(chars=[pages.char_shape("<hh:bold/><hh:italic/>")])
    # The empty paragraphs take long enough to read for the other thread to wake up.
    data = pages.document(*(pages.para("", at=at) for at in range(20_000)), last_page, header=header, entries=files)
    sys.setswitchinterval(100)  # it runs only when this one lets go of the lock
    with ThreadPoolExecutor(1) as other:
        other.submit(int).result()
        taken = other.submit(take_environment_away)
        quirebox.to_pdf(data, font_dirs=[pages.NANUM], discovery="platform", degraded=True)
        os._exit(not taken.done())


def test_to_pdf_reads_the_environment_only_with_the_interpreter_lock():
    assert survives(render_without_environment)


# ---- Threads


def render_side_by_side():
    """In so many sizes that Cairo's caches overflow."""
    signal.alarm(60)
    header = pages.styles(chars=[pages.char_shape(id=size, height=100 + size) for size in range(400)])
    data = pages.document(*(pages.para("가a", char=size, at=size) for size in range(400)), header=header)
    with ThreadPoolExecutor(8) as threads:
        assert len(set(threads.map(lambda _: pages.render(data)[0], range(100)))) == 1


def test_renders_do_not_wait_for_each_other_for_ever():
    assert survives(render_side_by_side)


# ---- The stack

SIZE = '<hp:sz width="9" height="9"/>'


def under_memos(content):
    for _ in range(32):
        content = field(content, kind="MEMO")
    return content


# Each puts what a run holds one level deeper.
LEVELS = {
    "tables": lambda inner: table([cell(paragraph(inner))]),
    "captions": lambda inner: table(["a"], caption=paragraph(inner)),
    "text boxes": lambda inner: text_box(paragraph(inner)),
    "groups": lambda inner: f"<hp:container>{SIZE}{inner}</hp:container>",
    "notes": lambda inner: f"<hp:ctrl><hp:footNote>{sublist(paragraph(inner))}</hp:footNote></hp:ctrl>",
    "memos": lambda inner: field("a", kind="MEMO", begin=sublist(paragraph(inner))),
    "tables under a memo": lambda inner: field(table([cell(paragraph(inner))]), kind="MEMO"),
    "tables under many memos": lambda inner: under_memos(table([cell(paragraph(inner))])),
}


def nestings(level):
    """Deeper and deeper, up to the first that is refused. JSON trees reach their own limit on the way."""
    content = text_box("innermost")
    for _ in range(40):
        content = level(content)
        document = package(paragraph(content))
        yield document
        try:
            quirebox.fields(document)
        except QuireboxError as error:
            assert "nesting depth" in error.message
            return
    raise AssertionError("no depth is refused")


def render_with_lines(document):
    """to_pdf goes no deeper than the saved lines do."""
    section = zipfile.ZipFile(io.BytesIO(document)).read("Contents/section0.xml").decode()
    section = section.replace("</hp:p>", pages.element("hp:linesegarray", pages.line()) + "</hp:p>")
    try:
        pages.render(package("", header=pages.styles(), entries={"Contents/section0.xml": section}))
    except QuireboxError as error:
        assert error.code != "PDF_RENDER_FAILED"


def call_on_small_stack():
    threading.stack_size(256 * 1024)
    for name, level in LEVELS.items():
        print(name, flush=True)  # the last that is named is the one that failed
        for document in nestings(level):
            in_thread(call_all, document)
            in_thread(render_with_lines, document)


@without_sanitizers
def test_every_function_holds_on_a_small_stack():
    assert survives(call_on_small_stack)


# ---- Memory


def leave_room(size):
    in_use = int(Path("/proc/self/statm").read_text().split()[0]) * resource.getpagesize()
    resource.setrlimit(resource.RLIMIT_AS, (in_use + size, resource.RLIM_INFINITY))


def run_out_of_memory():
    """The tree takes it in many small pieces, so that not even a few bytes are left."""
    tree = "[" + ",".join(["[" * 100 + "0" + "]" * 100] * 20_000) + "]"
    leave_room(20 << 20)
    with pytest.raises(MemoryError):
        in_thread(quirebox.from_json, tree)


@without_sanitizers
def test_the_first_exception_of_a_thread_can_be_a_memory_error():
    assert survives(run_out_of_memory)


def render_in_more_and_more_room():
    content = pages.para("a 가", pages.picture("a", SQUARE), pages.table([pages.cell("b")]))
    data = pages.document(content, entries={"BinData/a.png": png(1000, 1000, (b"\0" + b"abc\x80" * 1000) * 1000)})
    for size in range(0, 100 << 20, 1 << 19):
        leave_room(size)
        with suppress(MemoryError, QuireboxError):
            pages.render(data)
            os._exit(size == 0)
    os._exit(1)


@without_sanitizers
def test_a_render_survives_wherever_memory_ends():
    assert survives(render_in_more_and_more_room)
