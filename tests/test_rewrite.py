"""restyle, and what all edits share that write a package anew: they lose nothing, and take what quirebox wrote."""
import json
import re
from xml.etree import ElementTree

import pytest
from edit_check import entries, refusal, section_xml, warnings
from packages import HWP5_SAMPLES, NAMESPACES, SAMPLES, field, package, paragraph, run, sublist, table
from rewritten import HP, lines_by_text, with_section, written_anew

import quirebox


def styles(*hangul_ids, more=""):
    """Fonts A, B, C, B, and a character shape for each of these ids."""
    fonts = "".join(f'<hh:font id="{id}" face="{face}"/>' for id, face in enumerate("ABCB"))
    lists = "".join(f'<hh:fontface lang="{lang}">{fonts}</hh:fontface>' for lang in ("HANGUL", "LATIN"))
    shapes = "".join(f'<hh:charPr id="{i}"><hh:fontRef hangul="{id}"/></hh:charPr>' for i, id in enumerate(hangul_ids))
    return f"<hh:fontfaces>{lists}</hh:fontfaces>{more}<hh:charProperties>{shapes}</hh:charProperties>"


def texts(*runs):
    return f'<hp:p id="0">{"".join(run(text, shape=shape) for shape, text in runs)}</hp:p>'


@pytest.mark.parametrize(
    "body, face",
    [
        (texts((2, "")), "A"),
        (texts((0, "가나"), (2, "abc")), "C"),  # characters count, not bytes
        (texts((2, "ab"), (1, "cd")), "B"),
        (texts((1, "ab"), (2, "cde"), (3, "fg")), "B"),
        (texts((0, "a"), (0, table([f"<hp:tc>{sublist(texts((2, 'bc')))}</hp:tc>"]))), "C"),
        (texts((0, "a"), (2, field("bc")), (9, "no such shape")), "C"),
    ],
)
def test_restyle_replaces_the_face_that_most_text_has(body, face):
    output, report = quirebox.restyle(package(body, paragraph("") * 2, header=styles(0, 1, 2, 3)), preset="modern")
    assert repr(report) == repr({"preset": "modern", "sections": 2, "paragraphs": 3, "warnings": []})
    fonts = quirebox.to_json(output)["document"]["styles"]["fonts"]
    assert [font["face_name"] for font in fonts[:8]] == ["맑은 고딕" if it == face else it for it in "ABCB" * 2]


def test_restyle_refuses_in_order():
    assert refusal(quirebox.restyle, b"", preset="Default") == ("PRESET_NOT_FOUND", "preset not found: Default")
    faults = {"DECODE_FAILED": b"", "NO_FONTS": package(""), "VALIDATION_FAILED": package("", header=styles())}
    for code, data in faults.items():
        assert refusal(quirebox.restyle, data, preset="default")[0] == code


def test_restyle_does_not_lose_a_master_page_that_no_section_takes():
    page = f'<masterPage {NAMESPACES} type="BOTH">{sublist("바탕")}</masterPage>'
    data = package(paragraph("a"), header=styles(0), entries={"Contents/masterpage0.xml": page})
    code, message = refusal(quirebox.restyle, data, preset="default")
    assert code == "ENCODE_SEMANTIC_LOSS" and "master page" in message


def test_a_border_that_names_no_picture_misses_none():
    sides = "<hh:slash/><hh:backSlash/><hh:leftBorder/><hh:rightBorder/><hh:topBorder/><hh:bottomBorder/>"
    fill = sides + '<hc:fillBrush><hc:imgBrush mode="TOTAL"><hc:img binaryItemIDRef="{}"/></hc:imgBrush></hc:fillBrush>'
    borders = "".join(f'<hh:borderFill id="{len(name) + 1}">{fill.format(name)}</hh:borderFill>' for name in ("", "x"))
    data = package(paragraph("a"), header=styles(0, more=f'<hh:borderFills itemCnt="2">{borders}</hh:borderFills>'))
    [(_, message)] = warnings(quirebox.restyle(data, preset="default")[1])
    assert '"x"' in message


@pytest.mark.parametrize(
    "edit, others",
    [
        (lambda data: quirebox.restyle(data, preset="default"), []),
        (lambda data: quirebox.set_cell(data, table=0, at="0,0", text="\x01"), ["XML_FORBIDDEN_CHARS_REMOVED"]),
        (lambda data: quirebox.stamp(data, request=[]), []),
    ],
)
def test_content_that_the_model_lacks_is_not_destroyed(edit, others):
    data = written_anew(package(paragraph("a", table(["b"])), header=styles(0)))
    data = with_section(data, lambda xml: xml.replace("<hp:t>a", "<hp:checkBtn/><hp:t>a"))
    with pytest.raises(quirebox.QuireboxError) as caught:
        edit(data)
    [lost] = caught.value.diagnostics["warnings"]
    assert (caught.value.code, lost["code"]) == ("ENCODE_SEMANTIC_LOSS", "CONTENT_LEFT_OUT")
    assert "checkBtn" in lost["message"]
    assert [warning["code"] for warning in caught.value.diagnostics["others"]] == others


def holding(content):
    return [{"runs": [{"content": content, "char_shape_id": 0}], "para_shape_id": 0}]


def tree_with(content):
    tree = quirebox.to_json(package(paragraph("a"), header=styles(0)))["document"]
    tree["document"]["sections"][0] |= {"paragraphs": holding(content), "page_border_fills": []}
    return json.dumps(tree)


def one_cell(cell={}, **table):
    cell = {"paragraphs": holding({"Text": "a"}), "col_span": 1, "row_span": 1, "width": 100} | cell
    return {"Table": {"rows": [{"cells": [cell]}]} | table}


def control(kind, **values):
    return {"Control": {kind: values}}


REFERENCE = dict(target={"Name": "a"}, ref_type="Bookmark", content_type="Page", as_hyperlink=False)
EQUATION = dict(width=1, height=1, base_line=0, text_color=0, font="")


def memo(**values):
    metadata = dict(shape_id_ref=0, number=1, id="a", author="", create_datetime="b", command="c") | values
    return control("Memo", content=[], anchor_runs=[], metadata=metadata)


def note(*texts):
    runs = [{"content": {"Text": text}, "char_shape_id": 0} for text in texts]
    return control("Footnote", paragraphs=[{"runs": runs, "para_shape_id": 0}])


@pytest.mark.parametrize(
    "content",
    [
        one_cell(width=0),
        one_cell(width=-1),
        *[one_cell(caption=dict(side="Top", width=width, gap=0, paragraphs=[])) for width in (0, -1)],
        control("Rect", width=1, height=1, style={"line_width": 2**32 - 1}),
        *[note(*texts) for texts in ([" "], [" ", " ", " ", "a"], ["", " ", "a"])],
        one_cell(border_fill_id=0),
        one_cell({"border_fill_id": 0}),
        control("Group", children=[], width=1, height=1, inst_id=0),
        *[memo(**{name: text}) for name in ("id", "create_datetime", "command") for text in (" \r", "\x01")],
        control("Field", field_type="ClickHere", hint_text="힌트", display_text="\x01"),
        control("CrossRef", **REFERENCE, display_text="\x01"),
        *[control("Equation", **EQUATION, script=text) for text in (" \r", "\x01")],
    ],
)
def test_what_from_json_writes_can_be_edited(content):
    quirebox.stamp(quirebox.from_json(tree_with(content))[0], request=[])


@pytest.mark.parametrize("texts", [["(인)"], [" (인)"], [" ", "(인)"], ["", " (인)"]])
def test_a_note_has_one_blank_behind_its_number(texts):
    data, _ = quirebox.from_json(tree_with(note(*texts)))
    [spec] = quirebox.stamp_plan(data)["text"]
    stamped, _ = quirebox.stamp(data, request=[spec | {"action": {"field": {"name": "n"}}}])
    for output in (data, stamped):
        assert "".join(t.text or "" for t in ElementTree.fromstring(section_xml(output)).iter(HP + "t")) == " (인)"
    assert re.findall('"Text": "(.*?)"', json.dumps(quirebox.to_json(stamped))) == [" "] * ("".join(texts)[0] == " ")


def test_the_lengths_in_the_command_of_a_field_are_those_of_what_was_written():
    content = control("Field", field_type="ClickHere", hint_text="이\x0b름", display_text="")
    output, _ = quirebox.from_json(tree_with(content))
    assert ">Clickhere:set:44:Direction:wstring:2:이름 HelpState:wstring:0:  <" in section_xml(output)


def test_what_convert_md_writes_can_be_edited():
    text = "# 제목\n\n[고리](https://example.org)[^1]\n\n- 가\n\n| 성명 | |\n|-|-|\n| a | b |\n\n[^1]: 각주"
    quirebox.set_cell(quirebox.convert_md(text)[0], table=0, right_of="성명", text="홍길동")


@pytest.mark.parametrize(
    "kind, data, message",
    [
        (
            "Column",
            {"Xy": {"series": [{"name": "a", "x_values": [1], "y_values": [2]}]}},
            "a Column chart needs categories, not Xy data",
        ),
        (
            "Bubble",
            {"Category": {"categories": ["a"], "series": [{"name": "a", "values": [1]}]}},
            "a Bubble chart needs Xy data, not categories",
        ),
    ],
)
def test_from_json_refuses_a_chart_whose_data_would_not_be_read(kind, data, message):
    chart = control("Chart", chart_type=kind, data=data, width=1, height=1, legend="Right", grouping="Clustered")
    assert refusal(quirebox.from_json, tree_with(chart)) == ("ENCODE_FAILED", f"Invalid HWPX structure: {message}")


BARS = "<barChart><ser><cat><pt><v>a</v></pt></cat></ser></barChart>"
MIXED_CHART = f'<c><chart><plotArea>{BARS}<lineChart/><valAx><max val="9"/></valAx></plotArea></chart></c>'
EMBEDDED = control("EmbeddedChart", chart_xml=MIXED_CHART, ole_bytes=list(b"ole"), width=9, height=9)


def charts(data):
    """The part of each chart and, through the manifest, the file of its fallback. No other such entries are there."""
    files = {name: content for name, _, content in entries(data)}
    items = {it.get("id"): it for it in ElementTree.fromstring(files["Contents/content.hpf"]).iter()}
    parts = (ElementTree.fromstring(files[name]) for name in files if re.match("Contents/(section|master)", name))
    found, used = [], set()
    for switch in (switch for part in parts for switch in part.iter(HP + "switch")):
        part = switch.find(f"{HP}case/{HP}chart").get("chartIDRef")
        item = items[switch.find(f"{HP}default/{HP}ole").get("binaryItemIDRef")]
        found.append((files[part].decode(), files[item.get("href")], item.get("media-type")))
        used |= {part, item.get("href")}
    assert used == {name for name in files if name.startswith(("Chart/", "BinData/"))}
    return found


@pytest.mark.parametrize(
    "edit",
    [
        lambda data: quirebox.restyle(data, preset="modern"),
        lambda data: quirebox.set_cell(data, table=0, at="0,0", text="x"),
        lambda data: quirebox.stamp(data, request=[]),
    ],
)
def test_charts_keep_their_parts_and_fallbacks_wherever_they_stand(edit):
    tree = json.loads(tree_with(one_cell()))
    section = tree["document"]["sections"][0]
    group = control("Group", children=[EMBEDDED["Control"]], width=9, height=9)
    for content in (EMBEDDED, group, one_cell({"paragraphs": holding(EMBEDDED)})):
        section["paragraphs"] += holding(content)
    section["headers"] = section["master_pages"] = [{"paragraphs": holding(EMBEDDED), "apply_page_type": "Both"}]
    data, _ = quirebox.from_json(json.dumps(tree))
    assert charts(edit(data)[0]) == [(MIXED_CHART, b"ole", "application/ole")] * 5


def test_diff_tells_of_a_change_in_a_chart_that_no_tree_shows():
    data, revised = (quirebox.from_json(tree_with(EMBEDDED).replace("valAx", axis))[0] for axis in ("valAx", "catAx"))
    [change] = quirebox.diff(data, revised=revised)["semantic"]["raw"]
    assert change["detail"].endswith(".Chart.part")


def test_a_new_fallback_does_not_take_the_name_of_one_in_the_base():
    base, _ = quirebox.from_json(tree_with(EMBEDDED))
    output, _ = quirebox.from_json(tree_with(EMBEDDED), base=base)
    assert 'binaryItemIDRef="ole2"' in section_xml(output) and "BinData/ole2.ole" in pictures(output)


def pictures(data):
    return {name: content for name, _, content in entries(data) if name.startswith("BinData/")}


@pytest.mark.parametrize("sample", SAMPLES, ids=str)
def test_restyle_changes_nothing_but_fonts_in_a_sample_or_refuses(sample):
    data = sample.read_bytes()
    before = quirebox.to_json(data)
    if any(code == "CONTENT_LEFT_OUT" for code, _ in warnings(before)):
        assert refusal(quirebox.restyle, data, preset="modern")[0] == "ENCODE_SEMANTIC_LOSS"
        return
    output, _ = quirebox.restyle(data, preset="modern")
    changes = quirebox.diff(data, revised=output)["semantic"]
    assert not any(changes[kind] for kind in ("field_values", "cells", "paragraphs", "structure"))
    assert pictures(data) == pictures(output) and not any(lines_by_text(output).values())
    quirebox.insert_para(output, section=0, anchor=0, text="받아들인다")


def first_cell_of_text(data):
    """One of a single paragraph: set_cell on several leaves their section without saved lines."""
    for entry in quirebox.outline(data)["outline"]["tables"]:
        cells = quirebox.read(data, table=entry["ordinal"])["table"]["cells"] if entry["addressable"] else []
        for cell in cells:
            if not cell.get("contains") and "\n" not in cell["text"]:
                return {"table": entry["ordinal"], "at": "{row},{col}".format(**cell)}


def approve_all(plan):
    """Names every candidate but those of headers and footers, where `fill` does not look."""
    names = (f"칸{i}" for i in range(10**6))

    def action(is_in_body=True):
        return {"field": {"name": next(names), "hint": "값"}} if is_in_body else "ignore"

    text = [it | {"action": action(it["path"].startswith("paragraphs"))} for it in plan["text"]]
    claims = [(it, {"at": it["labels"][0]["at"], "text": it["labels"][0]["raw"]}) for it in plan["cells"]]
    cells = [{"table": it["table"], "at": it["at"], "label": claim, "action": action()} for it, claim in claims]
    return {"schema_version": 2, "source_sha256": plan["source_sha256"], "text": text, "cells": cells}


def go_through_all_edits(start):
    """Returns the package after insert_para and delete_para, after set_cell, after stamp, and after fill."""
    end = len(quirebox.read(start, section=0)["paragraphs"]["paragraphs"])
    data, _ = quirebox.insert_para(start, section=0, anchor=end - 1, text=["지울 문단", "서명 (인)"])
    longer = edited = quirebox.delete_para(data, section=0, indexes=[end])[0]
    target = first_cell_of_text(longer)
    if target:
        edited, _ = quirebox.set_cell(longer, text="동의 □", **target)
    changes = quirebox.diff(start, revised=edited)["semantic"]
    assert any(change["after"] == "서명 (인)" for change in changes["paragraphs"])
    assert "동의 □" in str(quirebox.read(edited, table=target["table"])) if target else not changes["cells"]

    stamped, report = quirebox.stamp(edited, request=approve_all(quirebox.stamp_plan(edited)))
    values = {it["name"]: f"{it['name']}의 값" for it in report["stamped"] + report["stamped_cells"]}
    filled, _ = quirebox.fill(stamped, values=values)
    found = {it["name"]: it["current"] for it in quirebox.fields(filled)["fields"]}
    assert values and values.items() <= found.items()
    assert quirebox.validate(filled)["ok"]
    return longer, edited, stamped, filled


@pytest.mark.parametrize("sample", SAMPLES, ids=str)
def test_a_sample_once_written_anew_goes_through_all_edits(sample):
    go_through_all_edits(written_anew(sample.read_bytes()))


@pytest.mark.parametrize("sample", HWP5_SAMPLES, ids=str)
def test_a_converted_sample_goes_through_all_edits(sample):
    go_through_all_edits(quirebox.convert_hwp5(sample.read_bytes())[0])


def lines_by_section(data):
    """For each paragraph what it shows, with all that stands in it, and its own saved lines."""

    def describe(p):
        shown = [it.text if it.tag == HP + "t" else "[" for it in p.iter() if it.tag in (HP + "t", HP + "fieldBegin")]
        return shown, [line.attrib for line in p.findall(f"{HP}linesegarray/{HP}lineseg")]

    parts = (content for name, _, content in entries(data) if name.startswith("Contents/section"))
    return [[describe(p) for p in ElementTree.fromstring(part).iter(HP + "p")] for part in parts]


@pytest.mark.parametrize("sample", HWP5_SAMPLES, ids=str)
def test_the_unchanged_paragraphs_of_a_converted_sample_keep_their_lines_through_all_edits(sample):
    start, _ = quirebox.convert_hwp5(sample.read_bytes(), carry_layout_cache=True)
    first, longer, edited, stamped, filled = map(lines_by_section, (start, *go_through_all_edits(start)))
    assert longer == [first[0] + [(["서명 (인)"], [])], *first[1:]]

    def paragraphs(*packages):
        return zip(*(sum(sections, []) for sections in packages), strict=True)

    for before, after in (*paragraphs(longer, edited), *paragraphs(edited, stamped)):
        assert after[1] == (before[1] if after[0] == before[0] else [])
    assert all(after == before for before, after in paragraphs(stamped, filled) if after[0] == before[0])
    assert any(lines for section in filled for _, lines in section)
