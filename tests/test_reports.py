"""What `validate`, `inspect`, `outline` and `templates` report."""
import zipfile
from xml.etree import ElementTree

import pytest
from packages import NAMESPACES, SAMPLES, cell, field, package, page_header, paragraph, sublist, table, text_box

import quirebox
from quirebox import QuireboxError


@pytest.mark.parametrize("ask", [quirebox.validate, quirebox.inspect, quirebox.outline])
def test_unreadable_packages_and_warnings(ask):
    with pytest.raises(QuireboxError) as caught:
        ask(package(paragraph("text"))[:-30])
    assert (caught.value.code, caught.value.hint) == ("DECODE_FAILED", "Check that the file is a valid HWPX document")

    odd = package(paragraph("text", "<hp:odd/>", lines='<hp:lineseg textpos="0"/>'))
    assert [warning["code"] for warning in ask(odd)["warnings"]] == [
        "CONTENT_LEFT_OUT",
        "LAYOUT_CACHE_DROPPED",
    ]


@pytest.mark.parametrize(
    "second_section, paragraphs, errors",
    [
        (paragraph() + paragraph(table(["a", "b"])), 3, []),
        ("", 1, ["Document validation failed: Section 1 has no paragraphs"]),
        (
            paragraph("a", table()) + paragraph(table()),
            3,
            ["Document validation failed: Table has no rows (section 1, paragraph 0, run 1)"],
        ),
    ],
)
def test_validate(second_section, paragraphs, errors):
    report = quirebox.validate(package(paragraph("text"), second_section))
    assert list(report.items()) == [
        ("ok", not errors),
        ("sections", 2),
        ("paragraphs", paragraphs),
        ("errors", [{"code": "VALIDATION_FAILED", "message": message} for message in errors]),
        ("warnings", []),
    ]


def test_validate_reads_the_pictures():
    sound = package(paragraph("text"), entries={"BinData/a.png": "picture"})
    content = sound.index(b"BinData/a.png") + len("BinData/a.png")
    with pytest.raises(quirebox.QuireboxError, match="DECODE_FAILED"):
        quirebox.validate(sound[:content] + b"\xff" + sound[content + 1 :])


# ---- Inspect

SIZE = '<hp:sz width="500" height="500"/>'
RECTANGLE = f"<hp:rect>{SIZE}</hp:rect>"
TEXT_BOX = text_box("text")
LINE = f'<hp:line>{SIZE}<hc:startPt x="0" y="0"/><hc:endPt x="500" y="0"/></hp:line>'
GROUP = f"<hp:container>{SIZE}{RECTANGLE}{TEXT_BOX}{LINE}</hp:container>"
PICTURE = (
    f'<hp:pic>{SIZE}<hp:caption>{sublist(paragraph("Figure", table(["a"])))}</hp:caption>'
    '<hc:img binaryItemIDRef="image1"/></hp:pic>'
)
CHART = '<hp:switch><hp:case hp:required-namespace="x"><hp:chart chartIDRef="Chart/chart1.xml"/></hp:case></hp:switch>'
HEADER = page_header(paragraph(TEXT_BOX))
NOTE = f"<hp:ctrl><hp:footNote>{sublist('text', ' ')}</hp:footNote></hp:ctrl>"
MEMO = field(table(["a"]), kind="MEMO", begin=sublist(" "))
MASTER_PAGE = '<hp:secPr masterPageCnt="1"/>'
PARTS = {
    "Chart/chart1.xml": '<chartSpace xmlns="http://schemas.openxmlformats.org/drawingml/2006/chart"><chart><plotArea>'
    "<barChart/></plotArea></chart></chartSpace>",
    "Contents/masterpage0.xml": f"<masterPage {NAMESPACES}>{sublist(paragraph('text', table(['a'])))}</masterPage>",
}


SHOWS_TEXT = {"non_empty_paragraphs": 1}


@pytest.mark.parametrize(
    "content, top_level, anywhere, objects, deep",
    [
        ([" \u3000\u00a0", "<hp:t><hp:tab/></hp:t>"], {}, {"paragraphs": 1}, {}, [1, 0]),
        (["\u200b"], SHOWS_TEXT, {"paragraphs": 1}, {}, [1, 1]),
        ([table(["a", " "])], {"tables": 1, **SHOWS_TEXT}, {"paragraphs": 3, "tables": 1}, {"tables": 1}, [3, 2]),
        ([PICTURE], {"images": 1}, {"paragraphs": 1, "images": 1}, {"images": 1, "tables": 1}, [1, 0]),
        ([CHART], {"charts": 1}, {"paragraphs": 1, "charts": 1}, {}, [1, 0]),
        ([NOTE], SHOWS_TEXT, {"paragraphs": 3}, {}, [3, 2]),
        ([TEXT_BOX, RECTANGLE], SHOWS_TEXT, {"paragraphs": 2}, {"text_boxes": 1, "rectangles": 1}, [2, 2]),
        ([GROUP], {}, {"paragraphs": 2}, {"rectangles": 1, "text_boxes": 1, "lines": 1}, [1, 0]),
        ([MEMO], {"tables": 1, **SHOWS_TEXT}, {"paragraphs": 3, "tables": 1}, {"tables": 1}, [3, 2]),
        ([HEADER], {}, {"has_header": True, "paragraphs": 3}, {"text_boxes": 1}, [3, 2]),
        ([MASTER_PAGE], {}, {"paragraphs": 3, "tables": 1}, {}, [1, 0]),
    ],
)
def test_inspect_counts_as_far_as_each_count_reaches(content, top_level, anywhere, objects, deep):
    detail = quirebox.inspect(package(paragraph(*content), entries=PARTS))["section_details"][0]
    expected = {
        "top_level_paragraphs": 1,
        **{f"top_level_{key}": count for key, count in top_level.items()},
        **anywhere,
        **{f"all_{key}": count for key, count in objects.items()},
        **dict(zip(["deep_paragraphs", "deep_non_empty_paragraphs"], deep)),
    }
    assert detail == dict.fromkeys(detail, 0) | expected


def test_inspect_adds_up_sections_and_describes_styles():
    fonts = "".join(f'<hh:font id="{id}" face="{face}"/>' for id, face in enumerate(["A", "B", "A", "C"]))
    header = (
        f'<hh:fontfaces><hh:fontface lang="HANGUL">{fonts}</hh:fontface></hh:fontfaces><hh:charProperties>'
        '<hh:charPr id="0" height="1050" textColor="#FF0010"><hh:fontRef hangul="3"/><hh:bold/></hh:charPr>'
        '</hh:charProperties><hh:paraProperties><hh:paraPr id="0"><hh:align horizontal="CENTER"/>'
        '<hh:lineSpacing type="PERCENT" value="130"/></hh:paraPr></hh:paraProperties>'
    )
    content = (
        f"<opf:package {NAMESPACES}><opf:metadata><opf:title>제목</opf:title>"
        '<opf:meta name="keyword">a; b</opf:meta></opf:metadata></opf:package>'
    )
    form = paragraph(field("1", name="이름"), field("2"), field("3", name="날짜", kind="DATE"))
    document = package(form, form + paragraph(PICTURE), header=header, entries={"Contents/content.hpf": content})

    report = quirebox.inspect(document)
    details = report.pop("section_details")
    assert [(detail["index"], detail["paragraphs"]) for detail in details] == [(0, 1), (1, 2)]
    assert report == {
        "metadata": {
            "title": "제목",
            **dict.fromkeys(["author", "subject", "description", "last_saved_by"], ""),
            **dict.fromkeys(["created", "modified"], None),
            "keywords": ["a", "b"],
        },
        **{"sections": 2, "paragraphs": 3, "tables": 0, "images": 1, "charts": 0},
        "fields": ["이름", "이름"],
        "warnings": [],
    }
    report = quirebox.inspect(document, styles=True)
    assert list(report)[-3:] == ["section_details", "styles", "warnings"]
    assert report["styles"] == {
        "fonts": [{"id": id, "face_name": face, "lang": "HANGUL"} for id, face in [(0, "A"), (1, "B"), (3, "C")]],
        "char_shapes": [{"id": 0, "font_id": 3, "size_pt": 10.5, "bold": True, "italic": False, "color": "#ff0010"}],
        "para_shapes": [{"id": 0, "alignment": "Center", "line_spacing": 130}],
    }


# ---- Outline


def test_outline():
    shapes = '<hh:paraPr id="0"/><hh:paraPr id="1"><hh:heading type="OUTLINE" level="1"/></hh:paraPr>'
    header = (
        f"<hh:paraProperties>{shapes}</hh:paraProperties>"
        '<hh:styles><hh:style id="0" type="PARA" name="바탕글"/><hh:style id="1" type="PARA" name="제목"/></hh:styles>'
    )
    mark = '<hp:ctrl><hp:bookmark name="{}"/></hp:ctrl>'.format
    caption = paragraph("Table", " 1 ") + paragraph("x")
    nested = table([cell(paragraph(PICTURE, table(["a", "b"]))), "c"], caption=caption)
    first = (
        paragraph("  Heading<hp:lineBreak/>of two lines ", mark("one"), style=1)
        + paragraph(" <hp:lineBreak/>", style=1)
        + paragraph("2.", field("1", kind="MEMO"), shape=1, style=1)
        + paragraph(nested, PICTURE)
    )
    second = paragraph(mark("two"), mark("one"), table(["a", "b"], ["c"]), field("text", name="name"))
    report = quirebox.outline(package(first, second, header=header))
    assert list(report) == ["outline", "warnings"]

    def at(section, para):
        return {"at": {"section": section, "para": para}}

    assert report["outline"] == {
        "title": None,
        "sections": [
            {"section": 0, "paragraphs": 4, "tables": 4, "images": 1, "charts": 0},
            {"section": 1, "paragraphs": 1, "tables": 1, "images": 0, "charts": 0},
        ],
        "headings": [
            {"text": "Heading of two lines", "level": 1, "source": "style", **at(0, 0)},
            {"text": "2.1", "level": 2, "source": "outline", **at(0, 2)},
        ],
        "tables": [
            {"ordinal": 0, **at(0, 3), "rows": 1, "cols": 2, "addressable": True, "caption": "Table 1  x"},
            {"ordinal": 1, **at(0, 3), "rows": 1, "cols": 1, "addressable": True, "caption": None},
            {"ordinal": 2, **at(0, 3), "rows": 1, "cols": 2, "addressable": True, "caption": None},
            {"ordinal": 3, **at(0, 3), "rows": 1, "cols": 1, "addressable": True, "caption": None},
            {"ordinal": 4, **at(1, 0), "rows": None, "cols": None, "addressable": False, "caption": None},
        ],
        "fields": quirebox.fields(package(first, second))["fields"],
        "bookmarks": [{"name": "one", **at(0, 0)}, {"name": "two", **at(1, 0)}],
    }


def test_templates():
    first, *others = quirebox.templates()["presets"]
    description = "한컴 Modern 기본 스타일 (함초롬돋움 10pt, A4)"
    assert first == {"name": "default", "description": description, "font": "함초롬돋움", "page_size": "A4"}
    assert [preset["name"] for preset in others] == ["modern", "classic", "latest"]


@pytest.mark.parametrize("path", SAMPLES, ids=lambda path: path.name)
def test_real_documents_hold_what_their_elements_say(path):
    document = path.read_bytes()
    assert quirebox.validate(document)["ok"]
    report = quirebox.inspect(document)
    archive = zipfile.ZipFile(path)
    texts = (name for name in archive.namelist() if name.startswith(("Contents/section", "Contents/masterpage")))
    parts = [ElementTree.fromstring(archive.read(name)) for name in texts]
    for part in parts:
        # The captions of pictures are not counted, and a header in a cell is left out.
        for uncounted in part.findall(".//{*}pic/{*}caption") + part.findall(".//{*}tc//{*}header"):
            uncounted.clear()
    for key, tag in {"paragraphs": "p", "tables": "tbl", "images": "pic"}.items():
        assert report[key] == sum(len(part.findall(".//{*}" + tag)) for part in parts), key
    assert len(quirebox.outline(document)["outline"]["tables"]) == report["tables"]
