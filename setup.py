"""Has CMake build the extension module for pip. The libraries that it needs are listed in scripts/setup."""
import sys
from pathlib import Path

from setuptools import Extension, setup
from setuptools.command.build_ext import build_ext


class BuildWithCMake(build_ext):
    def build_extension(self, extension):
        settings = ["-DCMAKE_BUILD_TYPE=Release", "-DQUIREBOX_WERROR=OFF", f"-DPython3_EXECUTABLE={sys.executable}"]
        self.spawn(["cmake", "-S", ".", "-B", self.build_temp, "-G", "Ninja", *settings])
        self.spawn(["cmake", "--build", self.build_temp, "--target", "_quirebox"])
        target = Path(self.get_ext_fullpath(extension.name))
        self.mkpath(str(target.parent))
        self.copy_file(str(Path(self.build_temp, "python", self.get_ext_filename(extension.name))), str(target))


setup(ext_modules=[Extension("quirebox._quirebox", sources=[])], cmdclass={"build_ext": BuildWithCMake})
