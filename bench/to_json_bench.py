"""to_json against Python's own json.loads for the same tree as text. Needs build/python in PYTHONPATH."""
import gc
import json
import subprocess
import time
from pathlib import Path

import quirebox

build = Path(__file__).parent.parent / "build"
package = subprocess.run([build / "bench/make_package", "1000"], capture_output=True, check=True).stdout
text = json.dumps(quirebox.to_json(package), ensure_ascii=False)


def cost(work):
    gc.collect()
    start = time.process_time()
    result = work()  # freed when the time has been taken
    return time.process_time() - start


# They take turns, so that both meet the machine in the same moods.
turns = [(cost(lambda: json.loads(text)), cost(lambda: quirebox.to_json(package))) for _ in range(7)]
loads, to_json = map(min, zip(*turns))
ratio = to_json / loads
print(f"{len(text.encode()) / 1e6:.0f} MB of JSON text from a document of 1000 pages")
print(
    f"to_json: {ratio:.2f} times json.loads ({to_json * 1e3:.0f} and {loads * 1e3:.0f} ms); goal at most 1.5: "
    + ("met" if ratio <= 1.5 else "MISSED")
)
