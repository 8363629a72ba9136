"""Documents with saved lines, written down as places, and what Poppler sees on the pages of a PDF."""
import html
import re
import subprocess
from collections import namedtuple

from packages import package, pieces

import quirebox

NANUM = "/usr/share/fonts/truetype/nanum"

# The body is 400 by 600 points and begins at (50, 100). Lengths of documents are in 1/100 point.
LEFT, TOP, WIDTH, HEIGHT = 5000, 10000, 40000, 60000
LANGUAGES = "hangul latin hanja japanese other symbol user".split()


def for_all(element, value):
    return f"<hh:{element} " + " ".join(f'{language}="{value}"' for language in LANGUAGES) + "/>"


def char_shape(*children, ratio=100, spacing=0, **attributes):
    values = for_all("fontRef", 0) + for_all("ratio", ratio) + for_all("spacing", spacing) + for_all("relSz", 100)
    return element("hh:charPr", values, *children, **{"id": 0, "height": 1000} | attributes)


def para_shape(align="LEFT", indent=0, before=0, head=("NONE", 0, 0), border=0):
    margin = element("hh:margin", element("hc:intent", value=indent), element("hc:prev", value=before))
    heading = element("hh:heading", type=head[0], idRef=head[1], level=head[2])
    frame = element("hh:border", borderFillIDRef=border)
    return element("hh:paraPr", element("hh:align", horizontal=align), heading, margin, frame, id=0)


def border_fill(number, color="none", line="NONE", brush=None):
    sides = (element(f"hh:{side}Border", type=line, width="1 mm", color="#000000") for side in SIDES)
    fill = element("hc:fillBrush", brush or element("hc:winBrush", faceColor=color))
    return element("hh:borderFill", "<hh:slash/><hh:backSlash/>", *sides, fill, id=number)


SIDES = ["left", "right", "top", "bottom"]


def element(name, *children, **attributes):
    values = "".join(f' {key}="{value}"' for key, value in attributes.items())
    return f"<{name}{values}>{''.join(children)}</{name}>"


def listed(name, *items):
    return element(name, *items, itemCnt=len(items))


def styles(font="NanumGothicCoding", chars=(), paras=(), borders=(), more=""):
    """In the usual font a Latin letter is 5 points wide, and a syllable 10."""
    faces = (
        element("hh:fontface", element("hh:font", id=0, face=font), lang=name.upper(), fontCnt=1) for name in LANGUAGES
    )
    return (
        listed("hh:fontfaces", *faces)
        + listed("hh:borderFills", *borders)
        + listed("hh:charProperties", *(chars or [char_shape()]))
        + more
        + listed("hh:paraProperties", *(paras or [para_shape()]))
    )


def line(top=0, start=0, left=0, width=WIDTH, height=1000, indented=False):
    place = {"vertpos": top, "vertsize": height, "baseline": height * 85 // 100, "horzpos": left, "horzsize": width}
    return element("hp:lineseg", textpos=start, spacing=600, flags=0x60000 | indented << 20, **place)


def para(*contents, at=0, lines=None, shape=0, char=0, **attributes):
    """A paragraph of one line at the height `at`, or of several `lines`."""
    run = element("hp:run", pieces(*contents), charPrIDRef=char)
    saved = element("hp:linesegarray", *(lines or [line(at)]))
    return element("hp:p", run, saved, paraPrIDRef=shape, **attributes)


def edited(text, **attributes):
    """A paragraph that has lost its saved lines."""
    return element("hp:p", element("hp:run", pieces(text), charPrIDRef=0), paraPrIDRef=0, **attributes)


def control(name, *children, **attributes):
    return element("hp:ctrl", element(f"hp:{name}", *children, **attributes))


def paragraphs(*texts, **attributes):
    return element("hp:subList", *(text if text.startswith("<hp:p ") else para(text) for text in texts), **attributes)


def section(*body, settings="", **attributes):
    """The paragraphs on the usual page. Its settings go into a run at the end of the first, to shift no text."""
    margin = element("hp:margin", left=LEFT, right=LEFT, top=6000, header=4000, bottom=6000, footer=4000)
    page = element("hp:pagePr", margin, width=WIDTH + 2 * LEFT, height=HEIGHT + 2 * TOP)
    run = element("hp:run", element("hp:secPr", page, settings, **attributes), charPrIDRef=0)
    before, last, behind = body[0].rpartition("<hp:linesegarray>")
    return "".join([before + run + last + behind, *body[1:]])


def document(*body, header=None, entries={}):
    return package(section(*body), header=header or styles(), entries=entries)


def place(width, height, x=None, y=0, of="PARA", align="LEFT"):
    """Size and place of an object, which stands in its line unless it has an `x`."""
    origin = {"vertRelTo": of, "horzRelTo": of, "horzAlign": align, "horzOffset": x or 0, "vertOffset": y}
    pos = element("hp:pos", treatAsChar=int(x is None), flowWithText=1, **origin)
    return element("hp:sz", width=width, height=height) + pos


def cell(*texts, width=10000, height=2000, rows=1, cols=1, align="TOP", border=0, header=0):
    size = element("hp:cellSpan", rowSpan=rows, colSpan=cols) + element("hp:cellSz", width=width, height=height)
    return element("hp:tc", paragraphs(*texts, vertAlign=align), size, borderFillIDRef=border, header=header)


def table(*rows, saved=0, x=0, y=0, more="", **attributes):
    usual = {"rowCnt": len(rows), "pageBreak": "CELL", "repeatHeader": 1, "textWrap": "TOP_AND_BOTTOM"}
    return element(
        "hp:tbl", place(WIDTH, saved, x, y), more, *(element("hp:tr", *row) for row in rows), **usual | attributes
    )


def beside(*contents, at=0, **attributes):
    """The paragraph of an object that leaves no room for text."""
    return para(*contents, lines=[line(at, width=0)], **attributes)


def picture(name, where, *more, look={}, **attributes):
    return element("hp:pic", *more, element("hc:img", binaryItemIDRef=name, **look), where, **attributes)


def render(data, **options):
    return quirebox.to_pdf(data, **{"font_dirs": [NANUM]} | options)


Word = namedtuple("Word", "page left top right")


def words(data, **options):
    """Each word with its places: the page, and in points from the corner of the body its ends and its line's top."""
    found = {}
    boxes = subprocess.run(["pdftotext", "-bbox", "-", "-"], input=render(data, **options)[0], capture_output=True)
    for number, page in enumerate(boxes.stdout.decode().split("<page ")[1:], 1):
        for left, top, right, text in re.findall('xMin="(.*?)" yMin="(.*?)" xMax="(.*?)".*?>(.*?)</word>', page):
            # The font rises 8 points above the baseline, and a line 8.5.
            ends = float(left) - LEFT / 100, float(top) - 0.5 - TOP / 100, float(right) - LEFT / 100
            found.setdefault(html.unescape(text), []).append(Word(number, *map(round, ends)))
    return found


def starts(data, **options):
    """Page, left and top of each word; a list of them where it stands more than once."""
    places = {text: [word[:3] for word in found] for text, found in words(data, **options).items()}
    return {text: found if len(found) > 1 else found[0] for text, found in places.items()}


COLORS = {"black": 0, "blue": 1, "green": 2, "cyan": 3, "red": 4, "magenta": 5, "yellow": 6, "white": 7}


def colors(pdf, *points):
    """The names of the nearest plain colours at these points of the first page's body."""
    image = subprocess.run(["pdftoppm", "-r", "72", "-l", "1", "-"], input=pdf, capture_output=True, check=True).stdout
    _, size, _, pixels = image.split(b"\n", 3)
    offsets = (3 * ((y + TOP // 100) * int(size.split()[0]) + x + LEFT // 100) for x, y in points)
    return [list(COLORS)[sum((pixels[at + i] > 127) << 2 - i for i in range(3))] for at in offsets]
