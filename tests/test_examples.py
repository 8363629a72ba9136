"""What the README and the examples show works."""
import re
import runpy
from pathlib import Path

ROOT = Path(__file__).parent.parent


def test_readme_shows_what_the_demo_shows(tmp_path, monkeypatch, capsys):
    (tmp_path / "build").mkdir()
    monkeypatch.chdir(tmp_path)
    monkeypatch.setattr("sys.argv", ["demo.py"])
    runpy.run_path(str(ROOT / "examples/demo.py"), run_name="__main__")
    demo = capsys.readouterr().out

    blocks = re.findall(r"^```python\n(.*?)^```", (ROOT / "README.md").read_text(), re.DOTALL | re.MULTILINE)
    for block in blocks:
        exec(block, {})
    shown = capsys.readouterr().out
    assert "Table 0" in shown and shown in demo
