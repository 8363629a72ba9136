"""What someone else makes of our Markdown, and what a package says, so that the two can be compared."""
import html
import io
import re
import subprocess
import zipfile
from xml.etree import ElementTree

MODES = ["styled", "lossy", "lossless"]


def without_front_matter(markdown):
    return re.sub(r"\A---\n.*?\n---\n\n?", "", markdown, flags=re.DOTALL)


def rendered(markdown):
    """As GitHub's reader makes it into HTML."""
    command = ["cmark-gfm", "--unsafe"]
    for extension in "table", "strikethrough", "autolink", "tasklist", "footnotes":
        command += ["--extension", extension]
    return subprocess.run(command, input=without_front_matter(markdown).encode(), capture_output=True).stdout.decode()


def shown(markdown):
    """The text that it shows, with the alternative texts of pictures."""
    page = re.sub(r'<img [^>]*?alt="([^"]*)"[^>]*>', r"\1", rendered(markdown))
    return html.unescape(re.sub("<[^>]*>", "", page))


def texts_in(package, but_in=()):
    """The texts of the sections in the order of the file, without what stands in the named elements."""

    def texts(element):
        name = element.tag.split("}")[-1]
        if name == "t":
            yield "".join(element.itertext())
        elif name not in but_in:
            for child in element:
                yield from texts(child)

    archive = zipfile.ZipFile(io.BytesIO(package))
    parts = [name for name in archive.namelist() if name.startswith("Contents/section")]
    return [text for name in parts for text in texts(ElementTree.fromstring(archive.read(name)))]


def squeezed(texts):
    """One text without white space."""
    return "".join("".join(texts).split())
