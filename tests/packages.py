"""Small HWPX packages, written down as the pieces that a test is about."""
import io
import zipfile

NAMESPACES = " ".join(
    f'xmlns:{prefix}="{uri}"'
    for prefix, uri in {
        "hp": "http://www.hancom.co.kr/hwpml/2011/paragraph",
        "hs": "http://www.hancom.co.kr/hwpml/2011/section",
        "hc": "http://www.hancom.co.kr/hwpml/2011/core",
        "hh": "http://www.hancom.co.kr/hwpml/2011/head",
        "hm": "http://www.hancom.co.kr/hwpml/2011/master-page",
        "opf": "http://www.idpf.org/2007/opf/",
    }.items()
)


def run(*contents, shape=0):
    """A run of texts and of elements, which begin with "<"."""
    pieces = (piece if piece.startswith("<") else f"<hp:t>{piece}</hp:t>" for piece in contents)
    return f'<hp:run charPrIDRef="{shape}">{"".join(pieces)}</hp:run>'


def paragraph(*contents, shape=0, style=0):
    """A paragraph of one run."""
    return f'<hp:p id="0" paraPrIDRef="{shape}" styleIDRef="{style}">{run(*contents)}</hp:p>'


def package(*sections, header="", entries={}):
    """The bytes of a package. Each section is the text of its paragraphs, `header` what hh:refList holds; an entry
    given as None is left out."""
    parts = {
        "mimetype": "application/hwp+zip",
        "Contents/header.xml": f'<hh:head {NAMESPACES} version="1.4" secCnt="{len(sections)}">'
        f"<hh:refList>{header}</hh:refList></hh:head>",
    }
    for number, paragraphs in enumerate(sections):
        parts[f"Contents/section{number}.xml"] = f"<hs:sec {NAMESPACES}>{paragraphs}</hs:sec>"
    file = io.BytesIO()
    with zipfile.ZipFile(file, "w", zipfile.ZIP_DEFLATED) as archive:
        for name, content in (parts | entries).items():
            if content is not None:
                archive.writestr(name, content)
    return file.getvalue()
