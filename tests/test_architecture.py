"""The map in docs/architecture.md is true: folders include only what it lets them use."""
import re
from pathlib import Path

ROOT = Path(__file__).parent.parent


def usable_folders():
    """Each folder of the map with all that it may use, directly or through others."""
    usable = {}
    for line in (ROOT / "docs/architecture.md").read_text().splitlines():
        if not line.startswith("| `src/"):
            continue
        names, _, uses = line.strip("| ").split(" | ")
        words = set(re.findall(r"\w+", uses))
        used = [folder for folder in usable if uses == "all above" or words & set(folder.split("/"))]
        reached = set(used).union(*(usable[folder] for folder in used))
        usable.update({folder: reached | {folder} for folder in re.findall(r"`src/([\w/]+)`", names)})
    return usable


def test_folders_use_only_what_the_map_says():
    usable = usable_folders()

    def folder_of(file):
        return next((str(folder) for folder in file.parents if str(folder) in usable), f"{file.parent}, not in the map")

    wrong = []
    for file in sorted((ROOT / "src").rglob("*.[ch]*")):
        name = file.relative_to(ROOT / "src")
        for used in re.findall(r'^#include "(.+)"', file.read_text(), re.MULTILINE):
            if folder_of(Path(used)) not in usable.get(folder_of(name), ()):
                wrong.append(f"{name} includes {used}")
    assert not wrong
