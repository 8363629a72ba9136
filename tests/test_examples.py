"""What the README and the demo show works."""
import re
import runpy
import shutil
import subprocess
import zipfile
from pathlib import Path

import pytest
from packages import SAMPLES

import quirebox

ROOT = Path(__file__).parent.parent
README = (ROOT / "README.md").read_text()


@pytest.fixture
def demo(tmp_path, monkeypatch, capsys):
    """Runs it in an empty folder, and gives what it prints."""
    monkeypatch.chdir(tmp_path)

    def run(*arguments):
        monkeypatch.setattr("sys.argv", ["demo.py", *arguments])
        runpy.run_path(str(ROOT / "examples/demo.py"), run_name="__main__")
        return capsys.readouterr().out

    return run


def text_of(pdf):
    return subprocess.run(["pdftotext", pdf, "-"], check=True, capture_output=True, text=True).stdout


def test_the_demo_goes_the_whole_road(demo):
    shown = demo()
    assert "| **신청인** | 홍길동 |" in shown and "사용 인원: 12명" in shown
    assert "build/demo/notice.pdf" in shown and "사흘 전까지" in text_of("build/demo/notice.pdf")


@pytest.mark.parametrize("file", [one.with_suffix(".hwp") for one in SAMPLES if one.with_suffix(".hwp").exists()])
def test_the_demo_takes_hwp5(demo, file):
    demo(str(file))
    made = Path("build/demo", file.name)
    assert made.with_suffix(".md").read_text().split() == text_of(made.with_suffix(".pdf")).split()


def test_the_examples_of_the_readme_run(demo, capsys):
    demo()
    shutil.copy("build/demo/notice.hwpx", "report.hwp")  # the format is told by content
    Path("application.hwpx").write_bytes(quirebox.convert_md("| 성명 | |\n|---|---|\n| 주소 | |")[0])
    with zipfile.ZipFile("application.hwpx", "a") as form:
        form.writestr("Preview/PrvText.txt", "")  # the word processor adds it, and `set_cell` refuses it
    exec("".join(re.findall(r"^```python\n(.*?)^```", README, re.DOTALL | re.MULTILINE)), {})
    assert capsys.readouterr().out == "['신청인', '사용일', '인원']\n김영희\n"
    assert "시설 사용 안내" in text_of("report.pdf")
    cells = quirebox.read(Path("application-filled.hwpx").read_bytes(), table=0)["table"]["cells"]
    assert [cell["text"] for cell in cells] == ["성명", "홍길동", "주소", ""]


def test_the_readme_lists_every_function():
    listed = re.findall(r"^\|[ \w]*\| `(\w+)` \|", README, re.MULTILINE)
    assert sorted(listed) == sorted(name for name in quirebox.__all__ if name.islower())
