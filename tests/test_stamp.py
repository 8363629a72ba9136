"""stamp_plan and stamp: which blanks a form offers, and how they become fields."""
import hashlib

import pytest
from edit_check import refusal
from packages import cell, field, package, page_header, paragraph, run, sublist, table, text_box
from rewritten import admitted, cell_texts, lines_by_text, with_lines

import quirebox


def at(row, col):
    return {"row": row, "col": col}


def named(name, hint="힌트"):
    return {"field": {"name": name, "hint": hint}}


def request(data, text=(), cells=()):
    return {"schema_version": 2, "source_sha256": hashlib.sha256(data).hexdigest(), "text": text, "cells": cells}


def name_all(data):
    return [spec | {"action": named(f"t{i}")} for i, spec in enumerate(quirebox.stamp_plan(data)["text"])]


# ---- The plan


@pytest.mark.parametrize(
    "text, markers",
    [
        ("가 □ 나 ☑", [("□", "checkbox"), ("☑", "checkbox")]),
        ("(서명 또는 인)(인/서명)(서명)(직인)((인)", [(it, "seal_sign") for it in ("(서명 또는 인)", "(인/서명)", "(서명)", "(직인)", "(인)")]),
        ("() ( \u3000) ( 가 ) (\n) ( ", [("( \u3000)", "paren_blank")]),
        ("2026년  월\n일, 년월일, 년 월", [("년  월\n일", "date_blank")]),
        ("2026.  . . 12026. . . 2026... 제2025. . .", [("2026.  . .", "date_blank"), ("2025. . .", "date_blank")]),
        ("@ a@b @c d@ \u3000@", [("@", "email_at"), ("@", "email_at")]),
    ],
)
def test_markers_are_found_with_their_bytes(text, markers):
    data = package(paragraph(text.replace("\n", "<hp:lineBreak/>")))
    found = quirebox.stamp_plan(data)["text"]
    assert [(it["marker"], it["pattern"]) for it in found] == markers
    assert all(text.encode()[it["span"]["start"] : it["span"]["end"]].decode() == it["marker"] for it in found)


def test_markers_are_guarded_by_their_paragraph_or_cell_and_not_sought_in_fields():
    data = package(
        paragraph(page_header("□"), " ※", "□")
        + paragraph("□", "(예시)", text_box("□"))
        + paragraph("가 ※ □", field("□", name="n"), '<hp:t>□<hp:tab width="9"/></hp:t>')
        + paragraph(table([cell("□", "【작성방법】"), "□"]))
    )
    in_cell = "paragraphs[3].runs[0].table.rows[0].cells[{}].paragraphs[0].runs[0].text"
    assert [(it["path"], it["guard"]) for it in quirebox.stamp_plan(data)["text"]] == [
        ("paragraphs[0].runs[1].text", "instruction_context"),
        ("paragraphs[1].runs[0].text", "instruction_context"),
        ("paragraphs[1].runs[2].control.textbox.paragraphs[0].runs[0].text", None),
        ("paragraphs[2].runs[0].text", None),
        (in_cell.format(0), "instruction_context"),
        (in_cell.format(1), None),
        ("header.paragraphs[0].runs[0].text", None),
    ]


def test_empty_cells_are_offered_with_their_labels():
    two_runs = cell(f'<hp:p id="0">{run(" ")}{run(" ", shape=1)}</hp:p>')
    data = package(
        paragraph(table(["값", cell("(예시) 가", cols=2)], [cell(" 성", "명", rows=2), " ", ""], ["", two_runs])),
        paragraph(table([cell(paragraph(table(["값", ""]))), "b"], ["c"])),
    )

    def label(direction, place, raw, normalized=None, guard=None, count=1):
        texts = dict(raw=raw, normalized=normalized or raw)
        return dict(direction=direction, at=place, **texts, guard=guard, duplicate_count=count)

    name = label("left", at(1, 0), " 성\n명", "성 명")
    example = label("above", at(0, 1), "(예시) 가", guard="instruction_context")
    repeated = label("left", at(0, 0), "값", count=2)
    suggested = {"suggested_name": "성 명", "suggested_hint": " 성\n명"}
    cells = [
        dict(table=0, section=0, at=at(1, 1), labels=[name, example], guarded=False, **suggested),
        dict(table=0, section=0, at=at(1, 2), labels=[example], guarded=True),
        dict(table=0, section=0, at=at(2, 1), labels=[name], guarded=False, **suggested),
        dict(table=2, section=1, at=at(0, 1), labels=[repeated], guarded=False, suggested_hint="값"),
    ]
    hole = "no cell covers logical position (1, 1)"
    skipped = dict(table=1, path="sections[1].paragraphs[0].runs[0].content.Table", error=hole)
    digest = hashlib.sha256(data).hexdigest()
    plan = dict(schema_version=2, source_sha256=digest, text=[], cells=cells, skipped_tables=[skipped], warnings=[])
    assert repr(quirebox.stamp_plan(data)) == repr(plan)


@pytest.mark.parametrize(
    "data, message",
    [
        (b"", "codec failure: ZIP error: "),
        (package(paragraph(table([cell("x" * 200_000, cols=400)], [""] * 400))), "stamp candidates exceed limit"),
    ],
    ids=["no package", "one long label for many cells"],
)
def test_a_plan_can_fail(data, message):
    code, said = refusal(quirebox.stamp_plan, data)
    assert code == "STAMP_CODEC_FAILED" and message in said


# ---- Stamping

FORM = admitted(
    paragraph("동의 □ 서명 (인)")
    + paragraph("※ □", field("있음", name="old"))
    + paragraph(table(["성명", cell(" ", "")], ["(예시)", ""], [cell("", cols=2)]), table(["a", "b"], ["c"]))
)
BOX, SEAL, GUARDED = quirebox.stamp_plan(FORM)["text"]
TEXT = [SEAL | {"action": {"field": {"name": "seal"}}}, BOX | {"action": "ignore"}]
CLAIM = {"at": at(0, 0), "text": " 성명"}
NAME = {"table": 0, "at": at(0, 1), "label": CLAIM, "action": named("name")}
PATH = "paragraphs[0].runs[0].text"
STAMPED = dict(name="seal", section=0, path=PATH, span={"start": 18, "end": 23}, marker="(인)", pattern="seal_sign")
ORIGIN = dict(pattern="builtin:seal_sign", marker="(인)", source_location=PATH, span=(18, 23))


def listed(name, hint, current, **stamp):
    return dict(name=name, hint=hint, current=current, section=0, fillable=True, **stamp)


def manifest(version, output, *fields):
    source, result = (hashlib.sha256(data).hexdigest() for data in (FORM, output))
    return dict(schema_version=version, source_sha256=source, output_sha256=result, fields=list(fields))


def test_a_map_turns_markers_and_cells_into_fields():
    approved = request(FORM, TEXT, [[0, [1, 1], None, named("more", "더")], NAME])
    approved["source_sha256"] = approved["source_sha256"].upper()
    output, report = quirebox.stamp(FORM, request=approved)
    fields = [
        listed("seal", "(인)", "(인)", stamp={"text": ORIGIN}),
        listed("old", None, "있음"),
        listed("name", "힌트", "힌트", stamp={"cell": dict(table=0, at=at(0, 1), label=CLAIM)}),
        listed("more", "더", "더", stamp={"cell": dict(table=0, at=at(1, 1))}),
    ]
    cells = [
        dict(name="name", table=0, at=at(0, 1), label=CLAIM, hint="힌트", original_text=" "),
        dict(name="more", table=0, at=at(1, 1), hint="더", original_text=""),
    ]
    rest = dict(stamped=[STAMPED], stamped_cells=cells, ignored=1, skipped_guarded=2, warnings=[])
    assert repr(report) == repr({"manifest": manifest(2, output, *fields)} | rest)
    assert quirebox.stamp(FORM, request=approved, manifest=False) == (output, rest)

    filled, _ = quirebox.fill(output, values={"seal": "홍", "name": "홍길동"})
    assert {"동의 □ 서명 홍", "홍길동", "더"} <= set(lines_by_text(filled))


def test_a_list_of_specs_knows_neither_digest_nor_cells():
    output, report = quirebox.stamp(FORM, request=tuple(TEXT))
    inventory = manifest(1, output, listed("seal", "(인)", "(인)", stamp=ORIGIN), listed("old", None, "있음"))
    assert report.pop("manifest") == inventory
    assert report == dict(stamped=[STAMPED], stamped_cells=[], ignored=1, skipped_guarded=1, warnings=[])
    assert cell_texts(output) == cell_texts(FORM)


def test_markers_are_stamped_wherever_they_stand_and_the_text_stays():
    memo = field("메모 □ 아래", kind="MEMO", begin=sublist("쪽지"))
    note = f"<hp:ctrl><hp:footNote>{sublist('□ 각주')}</hp:footNote></hp:ctrl>"
    data = admitted(paragraph("□가□□나", memo, text_box(paragraph("(  )", table(["칸 @"]))), note, "끝 □"))
    output, _ = quirebox.stamp(data, request=request(data, name_all(data)[::-1]))
    found = [(it["name"], it["current"]) for it in quirebox.fields(output)["fields"]]
    assert found == [(f"t{i}", marker) for i, marker in enumerate(["□", "□", "□", "□", "(  )", "@", "□", "□"])]
    assert list(lines_by_text(output)) == list(lines_by_text(data))
    assert quirebox.stamp_plan(output)["text"] == []


def test_saved_lines_stay_although_a_new_field_moves_the_ids_behind_it():
    data = with_lines(admitted(paragraph("□") + paragraph(field("뒤", name="n"), text_box("상자"))))
    assert lines_by_text(quirebox.stamp(data, request=name_all(data))[0]) == lines_by_text(data) | {"□": None}


@pytest.mark.parametrize(
    "labels, suggested",
    [
        (["성<hp:fwSpace/>명"], [("성 명", "성 명")]),
        (["<hp:fwSpace/> 성<hp:tab/><hp:lineBreak/>명"], [("성 명", "  성\t\n명")]),
        (["성<hp:fwSpace/>명", "성 명"], [(None, "성 명")] * 2),
        (["<hp:fwSpace/>"], [(None, None)]),
    ],
)
def test_what_a_plan_suggests_can_be_stamped(labels, suggested):
    data = admitted(paragraph(table(*([cell(paragraph(f"<hp:t>{label}</hp:t>")), ""] for label in labels))))
    cells = quirebox.stamp_plan(data)["cells"]
    assert [(it.get("suggested_name"), it.get("suggested_hint")) for it in cells] == suggested
    fields = [(name or f"n{row}", hint or "h") for row, (name, hint) in enumerate(suggested)]
    specs = [spec(row, 1, named(*one)) for row, one in enumerate(fields)]
    output, _ = quirebox.stamp(data, request=request(data, cells=specs))
    assert [(it["name"], it["hint"]) for it in quirebox.fields(output)["fields"]] == fields


PLACE = f"{PATH} [7..10]"


@pytest.mark.parametrize(
    "text, code, message",
    [
        (
            [BOX | {"section": 1, "action": "ignore"}],
            "SPEC_STALE",
            f"spec matches no live candidate: section 1, {PLACE}",
        ),
        (
            [BOX | {"marker": "☑", "action": "ignore"}],
            "MARKER_MISMATCH",
            "marker mismatch at paragraphs[0].runs[0].text: spec ☑, document □",
        ),
        ([*TEXT, BOX | {"action": named("")}], "SPEC_DUPLICATE", f"duplicate specs for {PLACE}"),
        ([BOX | {"action": named("")}], "NAME_EMPTY", "field name must not be empty"),
        ([*TEXT, GUARDED | {"action": named("seal")}], "NAME_DUPLICATE", "duplicate field name seal"),
        ([BOX | {"action": named("old")}], "NAME_COLLISION", "field name old already exists in the document"),
        (
            TEXT[:1],
            "CANDIDATE_UNCOVERED",
            f"unguarded candidate □ (section 0, {PLACE}) has no spec — name it or ignore it explicitly",
        ),
    ],
)
def test_text_specs_must_fit_the_document(text, code, message):
    assert refusal(quirebox.stamp, FORM, request=text) == ("STAMP_" + code, "stamp preflight: " + message)


def spec(row, col, action=named("x"), table=0, **label):
    return dict(table=table, at=at(row, col), action=action, **label)


@pytest.mark.parametrize(
    "cells, code, message",
    [
        ([spec(0, 0, table=2)], "TABLE_NOT_FOUND", "table ordinal 2 does not exist"),
        ([spec(0, 0, table=1)], "TABLE_GRID_INVALID", "table 1: grid invalid: no cell covers logical position (1, 1)"),
        ([spec(0, 2)], "STAMP_CELL_NOT_ANCHOR", "table 0: (0,2) is outside the logical grid"),
        (
            [spec(2, 1)],
            "STAMP_CELL_NOT_ANCHOR",
            "table 0: (2,1) is covered by the merge anchored at (2,0) — specs must target the anchor",
        ),
        ([NAME, spec(0, 1, "ignore")], "STAMP_CELL_TARGET_DUPLICATE", "table 0: cell (0,1) targeted twice"),
        (
            [spec(0, 1, label=CLAIM | {"at": at(1, 0)})],
            "STAMP_LABEL_DRIFT",
            'table 0: label claim  성명 for (0,1) no longer matches (found Some("성명"))',
        ),
        (
            [spec(0, 0, label=CLAIM)],
            "STAMP_LABEL_DRIFT",
            "table 0: label claim  성명 for (0,0) no longer matches (found None)",
        ),
        ([spec(0, 0, "ignore")], "STAMP_CELL_NOT_CANDIDATE", "table 0: (0,0) is not a live candidate"),
        ([spec(0, 0)], "STAMP_CELL_NOT_EMPTY", "table 0: cell (0,0) is not a stampable empty cell"),
        ([spec(0, 1, named(" "))], "STAMP_NAME_EMPTY", "field name must not be empty"),
        ([spec(0, 1), spec(1, 1)], "STAMP_NAME_DUPLICATE", "duplicate field name x"),
        ([spec(0, 1, named("seal"))], "STAMP_NAME_DUPLICATE", "duplicate field name seal"),
        ([spec(0, 1, named("old"))], "STAMP_NAME_COLLISION", "field name old already exists in the document"),
        ([], "STAMP_CANDIDATE_UNCOVERED", "unguarded candidate at table 0 (0,1) has no spec — name it or ignore it"),
    ],
)
def test_cell_specs_must_fit_the_document_and_are_judged_first(cells, code, message):
    approved = request(FORM, TEXT[:1], cells)
    assert refusal(quirebox.stamp, FORM, request=approved) == (code, "cell stamp preflight: " + message)


def test_an_output_that_lacks_a_stamp_is_not_given():
    in_header = admitted(paragraph(page_header("□"), "본문"))
    missing = "manifest invariant: stamped field t0 missing from output"
    assert refusal(quirebox.stamp, in_header, request=name_all(in_header)) == ("STAMP_MANIFEST_INVARIANT", missing)


def test_a_map_is_bound_to_its_package_before_that_is_read():
    assert refusal(quirebox.stamp, b"", request=request(FORM))[0] == "STAMP_SOURCE_HASH_MISMATCH"
    assert refusal(quirebox.stamp, b"", request=request(b""))[0] == "STAMP_CODEC_FAILED"


# ---- The form of a map

ENDLESS = []
ENDLESS += [ENDLESS, ENDLESS]


@pytest.mark.parametrize(
    "given, message",
    [
        ("[]", "stamp map must be a spec array (legacy) or a versioned object (v2)"),
        ({"schema_version": 1, "source_sha256": ""}, "unsupported stamp map schema_version 1 (expected 2)"),
        ({"schema_version": 2, "source_sha256": "g" * 64}, f'source_sha256 must be 64 hex chars, got "{"g" * 64}"'),
        (
            request(b"", cells=[spec(0, 0, named("x", "\u3000"))]),
            'cell spec "x": hint must not be blank (empty cells have no marker to fall back on)',
        ),
        *[
            (given, f'field {what} "가{shown}" cannot hold the character "{shown}"')
            for what, action, shown in [
                ("name", named("가\t"), r"\t"),
                ("name", named("가\n"), r"\n"),
                ("name", named("가\x1f"), r"\u{1f}"),
                ("hint", named("n", "가\r"), r"\r"),
                ("hint", named("n", "가\uffff"), r"\u{ffff}"),
            ]
            for given in ([BOX | {"action": action}], request(b"", cells=[spec(0, 0, action)]))
        ],
        *[
            (given, "stamp map parse error: " + message)
            for given, message in [
                ({}, "missing field `schema_version`"),
                (
                    {"notes": 1, "schema_version": 2.0},
                    "unknown field `notes`, expected one of `schema_version`, `source_sha256`, `text`, `cells`",
                ),
                ({"schema_version": 2.0, "notes": 1}, "invalid type: floating point `2.0`, expected u32"),
                (
                    {"cells": [{"section": 0}]},
                    "unknown field `section`, expected one of `table`, `at`, `label`, `action`",
                ),
                ({"cells": [[0, [0, 0]]]}, "invalid length 3, expected struct CellStampSpec with 4 elements"),
                ({"cells": [{"label": {"raw": ""}}]}, "unknown field `raw`, expected `at` or `text`"),
                ({"cells": [{"action": {"field": {"name": "x"}}}]}, "missing field `hint`"),
                ([{"span": {"from": 0}}], "unknown field `from`, expected `start` or `end`"),
                ([{"span": [0]}], "invalid length 1, expected struct Range"),
                ([{"action": "field"}], "invalid type: unit variant, expected struct variant"),
                ([{"action": {"ignore": {}}}], "invalid type: map, expected unit"),
                ([{"action": "skip"}], "unknown variant `skip`, expected `field` or `ignore`"),
                (ENDLESS, "recursion limit exceeded at line 1 column 128"),
            ]
        ],
    ],
    ids=lambda value: value if isinstance(value, str) else "",
)
def test_a_map_of_the_wrong_form_is_refused_before_the_package_is_read(given, message):
    assert refusal(quirebox.stamp, b"", request=given) == ("INVALID_STAMP_MAP", message)


def test_a_request_that_is_no_plain_data_is_the_interpreters_error():
    with pytest.raises(TypeError, match="^request: unsupported type bytes$"):
        quirebox.stamp(FORM, request=[{"path": b""}])
    with pytest.raises(TypeError, match="expected bool"):
        quirebox.stamp(FORM, request=object(), manifest=1)
