"""Where to_pdf puts things. Places are (page, left, top), in points from the corner of the body."""
import pytest
from packages import NAMESPACES, field, package
from pages import *

# ---- Text in a line

TWO_LINES = [line(0, width=10000), line(1600, start=9, width=10000)]


@pytest.mark.parametrize(
    "align, text, expected",
    [
        ("LEFT", "aa bb cc dd ee", {"aa": 0, "bb": 15, "cc": 30, "dd": 0, "ee": 15}),
        ("RIGHT", "aa bb cc dd ee", {"aa": 60, "cc": 90, "ee": 90}),  # the blank at the end does not count
        ("CENTER", "aa bb cc dd ee", {"aa": 30, "dd": 38}),
        ("JUSTIFY", "aa bb cc dd ee", {"aa": 0, "bb": 45, "cc": 90, "ee": 15}),
        ("JUSTIFY", "aa bb cc<hp:lineBreak/>dd", {"bb": 15, "cc": 30}),
        ("JUSTIFY", "   aa bb dd", {"aa": 15, "bb": 90}),
        ("DISTRIBUTE_SPACE", "aa bb cc dd ee", {"cc": 90, "ee": 90}),
        ("DISTRIBUTE", "aa bb cc xy", {"x": 0, "y": 95}),
    ],
)
def test_alignment(align, text, expected):
    found = starts(document(para(text, lines=TWO_LINES), header=styles(paras=[para_shape(align)])))
    assert {word: found[word][1] for word in expected} == expected


@pytest.mark.parametrize(
    "text, shape, width, right",
    [
        ("가나 ab", char_shape(), WIDTH, 35),
        ("가나 ab", char_shape(ratio=200), WIDTH, 70),
        ("가나 ab", char_shape(height=2000), WIDTH, 70),
        ("가나다라마 ab", char_shape(spacing=-20), WIDTH, 53),
        ('가<hp:tab width="9000" leader="3" type="1"/>ab', char_shape(), WIDTH, 110),
        ("가 나 다 라 마 ab", char_shape(), 8000, 80),  # too long: the blanks give way
        ("가나다라마바사아 ab", char_shape(), 7000, 70),  # and then the letters
        ("가나다라마바사아 " * 20 + "ab", char_shape(), 7000, 70),  # and at last all of it
    ],
)
def test_widths(text, shape, width, right):
    found = words(document(para(text, lines=[line(width=width)]), header=styles(chars=[shape])))
    assert found["ab"][0].right == right


def test_lines_start_where_they_were_saved_also_in_fields_and_memos():
    lines = [line(0, left=1000), line(1600, start=12, indented=True), line(3200, start=34)]
    text = para(field("one two ", kind="HYPERLINK", Path="a.kr"), field("a b", kind="MEMO", begin=paragraphs("no")))
    text = text.replace(line(), "".join(lines))
    found = starts(document(text, header=styles(paras=[para_shape(indent=-4000)])))
    assert found == {"one": (1, 10, 0), "two": (1, 20, 16), "a": (1, 40, 16), "b": (1, 0, 32)}


@pytest.mark.parametrize("baseline", [0, 500, 850, 1000])
def test_characters_fill_their_line_however_they_are_aligned_in_it(baseline):
    saved = element("hp:lineseg", vertpos=2000, vertsize=1000, textheight=1000, baseline=baseline, horzsize=WIDTH)
    assert starts(document(para("a", lines=[saved])))["a"] == (1, 0, 20)


def test_numbers_and_bullets_head_their_paragraphs():
    heads = [("1", "ROMAN_CAPITAL", "^1."), ("2", "HANGUL_SYLLABLE", "^1-^2)")]
    levels = (
        element("hh:paraHead", text, level=n, start=1, numFormat=form, textOffset=50, autoIndent=1, charPrIDRef=0)
        for n, form, text in heads
    )
    lists = listed("hh:numberings", element("hh:numbering", *levels, id=1))
    lists += listed("hh:bullets", element("hh:bullet", id=1, char="-"))
    shapes = [para_shape(head=head) for head in [("NUMBER", 1, 0), ("NUMBER", 1, 1), ("BULLET", 1, 0)]]
    body = [para("x", at=2000 * i, shape=shape) for i, shape in enumerate([0, 1, 1, 0, 1, 2])]
    body.append(para("first next", lines=[line(20000), line(21600, start=6, indented=True)]))
    found = starts(document(*body, header=styles(paras=shapes, more=lists)))
    assert sorted(set(found) - {"x", "first", "next"}, key=found.get) == [
        "I.",
        "I-가)",
        "I-나)",
        "II.",
        "II-가)",
        "-",
        "III.",
    ]
    assert found["first"][1] == found["next"][1] == 25


def test_ruby_text_stands_over_its_word():
    ruby = element("hp:dutmal", "<hp:mainText>main</hp:mainText><hp:subText>over</hp:subText>", posType="TOP")
    found = starts(document(para("a ", ruby, " z", at=2000)))
    assert (found["main"], found["z"], found["over"][1]) == ((1, 10, 20), (1, 35, 20), 15)
    assert found["over"][2] < 16


# ---- Columns and pages

SPACED = styles(paras=[para_shape(), para_shape(before=1000), para_shape("RIGHT", before=1000)])
TWO_COLUMNS = control("colPr", colCount=2, sameSz=1, sameGap=2000)


@pytest.mark.parametrize(
    "body, expected",
    [
        ([para("a", at=5000), para("b", at=3000)], (2, 0, 30)),
        ([para("a"), para("b")], (2, 0, 0)),
        ([para("a"), para("b", at=1600, pageBreak=1)], (2, 0, 16)),
        ([para("a"), edited("c", pageBreak=1), para("b", at=1600)], (2, 0, 16)),
        ([para("a"), para("b", at=500, shape=1)], (2, 0, 5)),  # only its own space is above it
        ([para("a b", lines=[line(width=900), line(start=2, left=9000)])], (1, 90, 0)),
        ([para("a", TWO_COLUMNS), para("b")], (1, 210, 0)),
        ([para("a", TWO_COLUMNS), para("b", at=1600, columnBreak=1)], (1, 210, 16)),
        ([para("a", TWO_COLUMNS), para("b", pageBreak=1)], (2, 0, 0)),
        ([para("a", at=9000), para("c", TWO_COLUMNS), para("b")], (1, 210, 111)),
        ([para("a", at=59000), para("b", TWO_COLUMNS)], (2, 0, 0)),
    ],
)
def test_columns_and_pages_are_told_from_the_lines(body, expected):
    assert starts(document(*body, header=SPACED))["b"] == expected


def test_headers_footers_and_numbers_hold_from_their_page_on():
    def band(kind, *contents, pages="BOTH"):
        return control(kind, paragraphs(para(*contents)), applyPageType=pages)

    count = control("autoNum", numType="PAGE"), "/", control("autoNum", numType="TOTAL_PAGE")
    first = section(
        para("x", band("header", "odd", pages="ODD"), band("footer", *count), control("pageNum", pos="BOTTOM_RIGHT")),
        para("x"),
        para("x", control("pageHiding", hideFooter=1, hidePageNum=1)),
        para("x", band("header", "later"), control("newNum", numType="PAGE", num=8)),
    )
    found = starts(package(first, section(para("x")), header=styles()))
    assert found["odd"] == [(1, 0, -40), (3, 0, -40)] and found["later"] == [(4, 0, -40), (5, 0, -40)]
    assert {text: found[text][0] for text in found if "/" in text} == {"1/5": 1, "2/5": 2, "8/5": 4, "9/5": 5}
    assert [found[text] for text in found if text.isdigit()] == [(page, 395, 630) for page in (1, 2, 4, 5)]


def test_master_page_and_page_border_lie_behind_the_text():
    over_the_foot = table([cell("", height=62000)], [cell("foot")], textWrap="BEHIND_TEXT")
    content = paragraphs(beside(over_the_foot), para("master", at=30000))
    master = f'<masterPage {NAMESPACES} type="BOTH">{content}</masterPage>'
    border = element(
        "hp:pageBorderFill", element("hp:offset", **dict.fromkeys(SIDES, 2000)), type="BOTH", borderFillIDRef=1
    )
    data = package(
        section(para("x"), para("x"), settings=border, masterPageCnt=1),
        header=styles(borders=[border_fill(1, "#FFFF00", "SOLID")]),
        entries={"Contents/masterpage0.xml": master},
    )
    found = starts(data)
    assert found["master"] == [(1, 0, 300), (2, 0, 300)] and found["foot"] == [(1, 0, 620), (2, 0, 620)]
    assert colors(render(data)[0], (-20, 0), (-40, 0), (200, 200)) == ["black", "yellow", "yellow"]


@pytest.mark.parametrize(
    "origin, inside, left, top, bottom",
    [("PAPER", 0, -10, -10, 610), ("PAPER", 1, -10, -50, 650), ("CONTENT", 0, -40, -90, 690)],
)
def test_places_of_page_borders(origin, inside, left, top, bottom):
    where = {"textBorder": origin, "headerInside": inside, "footerInside": inside}
    offset = element("hp:offset", **dict.fromkeys(SIDES, 1000))
    border = element("hp:pageBorderFill", offset, type="BOTH", borderFillIDRef=1, **where)
    data = package(section(para("x"), settings=border), header=styles(borders=[border_fill(1, line="SOLID")]))
    assert colors(render(data)[0], (left, 300), (200, top), (200, bottom)) == ["black"] * 3


def test_notes_stand_at_the_foot_of_their_page_and_behind_the_text():
    long_note = para("two rest", lines=[line(), line(start=4)])
    notes = control("footNote", paragraphs("one")), control("footNote", paragraphs(long_note))
    found = starts(
        document(para("a ", *notes, control("endNote", paragraphs("end"))), para("b", at=0), para("c", at=9000))
    )
    assert (found["one"], found["two"], found["rest"]) == ((1, 15, 577), (1, 15, 590), (2, 0, 590))
    assert found["end"] == (2, 15, 114) and found["2)"] == (1, 0, 590)


# ---- Tables


def test_rows_and_columns_follow_from_the_cells():
    tall = cell(para("f"), para("g", at=5000), rows=2)
    rows = (
        [cell("a", cols=2, width=9999), cell("b")],
        [cell("c", width=4000, height=100), cell("d", width=8000, height=100), tall],
        [cell("e", cols=2, align="BOTTOM", width=12000)],
        [cell("h", cols=3, align="CENTER", height=5000)],
        [cell("narrower", width=3000), cell("i", cols=2)],
    )
    margins = element("hp:outMargin", left=500, top=300) + element("hp:inMargin", left=200, top=100, bottom=100)
    found = starts(document(beside(table(*rows, more=margins), at=1000)))
    places = {"a": (7, 14), "b": (127, 14), "c": (7, 34), "d": (47, 34), "f": (127, 34), "e": (7, 84), "h": (7, 115)}
    assert {word: found[word][1:] for word in places} == places


@pytest.mark.parametrize(
    "saved, tops", [(0, [10, 30, 80]), (11000, [30, 50, 100]), (17000, [70, 90, 160])], ids=["none", "lowest", "both"]
)
def test_rows_that_have_lost_their_lines_get_what_is_missing_of_the_saved_height(saved, tops):
    low, high = (cell(edited("new"), height=height) for height in (1000, 5000))
    rows = [low], [cell("a")], [cell("b"), high], [cell("c", height=1000)]
    found = starts(document(beside(table(*rows, saved=saved))))
    assert [found[word][2] for word in "abc"] == tops


def test_a_cell_aligns_what_lies_behind_its_text_with_it():
    behind = table([cell("a", height=50000)], textWrap="BEHIND_TEXT")
    assert starts(document(beside(table([cell(para(behind), height=60000, align="CENTER")]))))["a"] == (1, 0, 50)


def numbered_rows(count, **attributes):
    head = [cell("head", header=1)]
    return table(
        head, *([cell(f"r{number}", height=10000)] for number in range(count)), **{"pageBreak": "TABLE"} | attributes
    )


def merged(*texts):
    """Rows with one cell across them all."""
    rows = [[cell(text, height=20000)] for text in texts]
    rows[0].insert(0, cell("", rows=len(texts)))
    return rows


def placeholder(*contents, **attributes):
    return para(*contents, lines=[line(width=42520)], **attributes)


OVER_THREE_PAGES = cell(para("a b c", lines=[line(0), line(0, start=2), line(0, start=4)]), height=130000)


@pytest.mark.parametrize(
    "body, expected",
    [
        # The text behind it is further down than the text before it, but on the next page.
        (
            [beside(numbered_rows(7), at=20000), para("after", at=42000)],
            {"r2": (1, 0, 420), "head": [(1, 0, 200), (2, 0, 0)], "r3": (2, 0, 20), "after": (2, 0, 420)},
        ),
        ([beside(numbered_rows(7), at=20000), para("after")], {"after": (3, 0, 0)}),
        ([beside(numbered_rows(7, repeatHeader=0), at=20000)], {"head": (1, 0, 200), "r3": (2, 0, 0)}),
        # Footnotes or the like have made the first piece shorter than it could be.
        ([beside(numbered_rows(7, saved=42000), at=5000)], {"r3": (1, 0, 370), "r4": (2, 0, 20)}),
        ([beside(numbered_rows(2), at=55000)], {"head": (2, 0, 0)}),
        ([beside(numbered_rows(4, pageBreak="NONE"), at=30000)], {"head": (2, 0, 0), "r3": (2, 0, 320)}),
        (
            [beside(table([OVER_THREE_PAGES], [cell("d")])), para("after", at=12000)],
            {"a": (1, 0, 0), "b": (2, 0, 0), "c": (3, 0, 0), "d": (3, 0, 100), "after": (3, 0, 120)},
        ),
        ([beside(table([cell("a", height=61000)], saved=61000)), para("after")], {"after": (2, 0, 0)}),
        ([beside(table([cell("a", height=61000)], saved=60000)), para("after")], {"after": (2, 0, 0)}),
        ([beside(table([cell("a", height=65000)], saved=65000)), para("after")], {"after": (3, 0, 0)}),
        # The text of the last row is one point too low.
        ([beside(table([cell("a", height=59100)], [cell("b", height=0)], saved=59100))], {"b": (2, 0, 0)}),
        (
            [beside(table([cell(beside(numbered_rows(7, saved=32000)), para("after", at=42000))]), at=25000)],
            {"r2": (1, 0, 470), "r3": (2, 0, 20), "after": (2, 0, 420)},
        ),
        ([beside(table([cell(beside(numbered_rows(8)))]))], {"r4": (1, 0, 420), "r6": (2, 0, 120)}),
        # The table has pushed the line of its own paragraph down.
        ([para("x"), para("own", table([cell("in")]), at=3600)], {"in": (1, 0, 16), "own": (1, 0, 36)}),
        ([para("x"), para("own", table([cell("in")], y=-1500), at=3600)], {"in": (1, 0, 16)}),
        ([beside(table([cell("a")]), at=500, shape=1)], {"a": (1, 0, 0)}),  # above the paragraph's space
        ([para("x"), para("own", numbered_rows(7), at=22000)], {"r0": (1, 0, 36), "own": (2, 0, 220)}),
        # Lines that begin at the top again, in a table that was not split: in columns, or saved by another program.
        ([beside(table([cell(*(para(text, lines=[line(width=4500)]) for text in "ab"))]))], {"b": (1, 55, 0)}),
        ([beside(table([cell("a", "b")]))], {"b": (1, 0, 10)}),
        ([beside(table([cell("a")]), table([cell("b")]))], {"a": (1, 0, 0), "b": (1, 0, 20)}),
        # Placeholders, which are as wide as the usual body.
        (
            [beside(table([cell(*(placeholder(text, shape=2) for text in "ab"))]))],
            {"a": (1, 95, 5), "b": (1, 95, 26)},
        ),
        ([beside(table([cell(*[placeholder("a")] * 37, placeholder("b"))]))], {"b": (2, 0, 0)}),
        ([beside(table([cell(placeholder("a", table([cell("")], y=1600)), placeholder("b"))]))], {"b": (1, 0, 36)}),
        # Rows of merged cells stay together if there is another place to cut, unless each cell may be cut.
        ([beside(table([cell("a", height=30000)], *merged("b", "c"), pageBreak="TABLE"))], {"b": (2, 100, 0)}),
        ([beside(table([cell("a", height=30000)], *merged("b", "c")))], {"b": (1, 100, 300)}),
        ([beside(table(*merged("a", "b", "c", "d"), pageBreak="TABLE"))], {"c": (1, 100, 400), "d": (2, 100, 0)}),
    ],
)
def test_tables_run_over_pages(body, expected):
    found = starts(document(*body, header=SPACED))
    assert {word: found[word] for word in expected} == expected


def over_its_cell(*rows, **attributes):
    return cell(para(table(*rows, textWrap="IN_FRONT_OF_TEXT", **attributes)))


TALL = [cell("a", height=30000)]


@pytest.mark.parametrize(
    "rows, saved, expected",
    [
        # What floats in a cell makes it grow, but not beyond the height that the table was saved with.
        ([[over_its_cell(TALL)]], 0, {"last": (1, 0, 300)}),
        ([[over_its_cell(TALL)]], 31500, {"last": (1, 0, 295)}),
        ([[over_its_cell(TALL)], [cell("", height=29000)]], 59000, {"last": (2, 0, 0)}),
        ([[cell("", height=40000)], [over_its_cell(TALL)]], 40000, {"a": (2, 0, 0), "last": (2, 0, 300)}),
        (
            [[cell("", height=25000)], [over_its_cell(TALL, [cell("b", height=9000)], saved=30000)]],
            60000,
            {"a": (1, 0, 250), "b": (2, 0, 0), "last": (2, 0, 90)},
        ),
        # The empty end of a row goes on only if a line would fit into it.
        ([[cell("", height=61000)]], 60000, {"last": (2, 0, 0)}),
        ([[cell("", height=61500)]], 60000, {"last": (2, 0, 15)}),
        # A merged cell fills the page on which it is cut, and only the rest of its height goes on.
        (
            [[cell("", rows=2, height=65000), cell("a", height=59200, align="BOTTOM")], [cell("b")]],
            60000,
            {"a": (1, 100, 590), "b": (2, 100, 0), "last": (2, 0, 50)},
        ),
    ],
)
def test_heights_of_rows_and_of_their_rests(rows, saved, expected):
    found = starts(document(beside(table(*rows, [cell("last")], saved=saved))))
    assert {word: found[word] for word in expected} == expected


def test_every_piece_of_a_table_leaves_room_for_its_caption():
    below = element("hp:caption", paragraphs("caption"), side="BOTTOM", gap=500)
    found = starts(document(beside(numbered_rows(6, more=below), at=7000)))
    assert (found["r3"], found["r4"], found["caption"]) == ((1, 0, 390), (2, 0, 20), (2, 0, 225))


def test_fills_lie_behind_borders_of_cells_zones_and_paragraphs():
    borders = [border_fill(1, "#FF0000", "SOLID"), border_fill(2, "#0000FF"), border_fill(3, "#00FF00")]
    zone = element("hp:cellzone", startRowAddr=0, endRowAddr=0, startColAddr=1, endColAddr=2, borderFillIDRef=3)
    cells = table([cell("", border=1), cell("", border=2), cell("")], more=element("hp:cellzoneList", zone))
    header = styles(borders=borders, paras=[para_shape(), para_shape(border=2)])
    pdf, _ = render(document(beside(cells), para("", at=5000, shape=1), para("", at=6600, shape=1), header=header))
    found = colors(pdf, (50, 10), (100, 10), (150, 10), (250, 10), (350, 10), (200, 63))
    assert found == ["red", "black", "blue", "green", "white", "blue"]


@pytest.mark.parametrize(
    "end, expected",
    [
        ({"endRowAddr": 0, "endColAddr": 1}, ["green", "green", "green"]),  # all of the merged cell
        ({"endRowAddr": 0, "endColAddr": 2}, ["green", "green", "white"]),  # where no cell begins
    ],
)
def test_zones_reach_as_far_as_their_last_cell(end, expected):
    zone = element("hp:cellzone", startRowAddr=0, startColAddr=0, borderFillIDRef=1, **end)
    rows = [cell(""), cell("", width=20000, height=4000, rows=2, cols=2)], [cell("")]
    data = document(
        beside(table(*rows, more=element("hp:cellzoneList", zone))), header=styles(borders=[border_fill(1, "#00FF00")])
    )
    assert colors(render(data)[0], (50, 10), (250, 10), (250, 30)) == expected


# ---- Other objects


def shape(kind, color, where, *children, **attributes):
    brush = element("hc:fillBrush", element("hc:winBrush", faceColor=color))
    return element(f"hp:{kind}", brush, *children, where, **{"textWrap": "IN_FRONT_OF_TEXT"} | attributes)


def box(text, where, *more, **attributes):
    margin = element("hp:textMargin", **dict.fromkeys(SIDES, 0))
    return shape("rect", "none", where, element("hp:drawText", paragraphs(text), margin), *more, **attributes)


@pytest.mark.parametrize(
    "where, expected",
    [
        (place(5000, 3000), (1, 10, 183)),  # like a character, with 15 % of it below the baseline
        (place(5000, 300), (1, 10, 200)),  # a box that has grown with its text
        (place(5000, 3000, x=1000, y=2000), (1, 10, 220)),
        (place(5000, 3000, x=1000, of="COLUMN", align="RIGHT"), (1, 340, 200)),
        (place(5000, 3000, x=0, y=2000, of="PAGE", align="CENTER"), (1, 175, 20)),
        (place(5000, 3000, x=1000, y=2000, of="PAPER"), (1, -40, -80)),
        (place(5000, 3000, x=1000, y=39000), (2, 10, 0)),
    ],
)
def test_places_of_objects(where, expected):
    assert starts(document(para("a ", box("in", where, textWrap="SQUARE"), at=20000)))["in"] == expected


@pytest.mark.parametrize(
    "side, text, caption",
    [("TOP", (0, 15), (0, 0)), ("BOTTOM", (0, 0), (0, 35)), ("LEFT", (45, 0), (0, 0)), ("RIGHT", (0, 0), (55, 0))],
)
def test_captions(side, text, caption):
    words_beside = element("hp:caption", paragraphs("caption"), side=side, width=4000, gap=500)
    found = starts(document(para(box("in", place(5000, 3000, x=0), words_beside))))
    assert (found["in"][1:], found["caption"][1:]) == (text, caption)


@pytest.mark.parametrize(
    "side, where, text, caption",
    [
        ("BOTTOM", {"x": 1000, "y": 2000}, (10, 220), (10, 255)),
        ("TOP", {"x": 1000, "y": 2000}, (10, 235), (10, 220)),
        ("RIGHT", {"x": 0, "of": "COLUMN", "align": "RIGHT"}, (305, 200), (360, 200)),
        ("BOTTOM", {"x": 0, "y": 39000}, (0, 0), (0, 30)),  # both on the next page
        ("BOTTOM", {}, (0, 170), (0, 205)),
        ("TOP", {}, (0, 185), (0, 170)),
        ("LEFT", {}, (45, 183), (0, 183)),
    ],
)
def test_captions_of_groups(side, where, text, caption):
    words_beside = element("hp:caption", paragraphs("caption"), side=side, width=4000, gap=500)
    group = element("hp:container", box("in", place(5000, 3000, x=0)), place(5000, 3000, **where), words_beside)
    found = starts(document(para(group, at=20000)))
    assert (found["in"][1:], found["caption"][1:]) == (text, caption)


def test_drawings_have_their_shapes_and_lie_in_z_order():
    def at(x, y=0):
        return place(10000, 10000, x=x, y=y)

    corners = (element("hc:pt", x=x, y=y) for x, y in [(0, 0), (10000, 0), (0, 10000)])
    drawings = [
        shape("ellipse", "#FF0000", at(0), zOrder=2),
        shape("rect", "#0000FF", at(0), zOrder=1),
        shape("polygon", "#00FF00", at(10000), element("hp:flip", horizontal=1), *corners),
        shape("rect", "#FFFF00", at(0, 20000), zOrder=9, textWrap="BEHIND_TEXT"),
        table([cell("", border=1)], y=20000, zOrder=3),
    ]
    pdf, _ = render(document(para(*drawings), header=styles(borders=[border_fill(1, "#00FFFF")])))
    found = colors(pdf, (50, 50), (5, 5), (190, 80), (110, 80), (50, 210), (50, 250))
    assert found == ["red", "blue", "green", "white", "cyan", "yellow"]


# ---- What the lines tell of pages and objects


def wrapping(text, height, y=0, x=0, width=WIDTH, of="PARA", wrap="TOP_AND_BOTTOM"):
    return box(text, place(width, height, x=x, y=y, of=of), textWrap=wrap)


def running(text, top, end):
    """Paragraphs that nothing has come between."""
    return [para(text, at=at) for at in range(top, end, 1600)]


def on_paper(*rows):
    return table(*rows).replace('RelTo="PARA"', 'RelTo="PAPER"')


FULL_PAGE = on_paper(*([cell(text, height=17000)] for text in ("in", "", "", "")))
GROUP_WITH_PICTURE = element(
    "hp:container", picture("p", place(9000, 9000)), box("in", place(9000, 9000)), place(9000, 9000, x=0), textWrap="SQUARE"
)
BESIDE_LINES = wrapping("in", 20000, width=9000, wrap="SQUARE")
TALL_ROWS = [cell("r0", height=5000)], [cell("r1", height=20000)]


@pytest.mark.parametrize(
    "body, expected",
    [
        # Empty lines may stay below the foot. Anywhere else, or with a text, the same height is another page.
        ([para("a"), para("", at=59500), para("", at=59500), para("b")], {"b": (2, 0, 0)}),
        ([para("a"), para("", at=30000), para("", at=30000), para("b")], {"b": (3, 0, 0)}),
        ([para("a"), para("", at=59500), para("b", at=59500)], {"b": (2, 0, 595)}),
        # A line that has kept the place where it did not fit.
        ([para("a"), para("b", at=60500), para("c", at=1600)], {"b": (2, 0, 0), "c": (2, 0, 16)}),
        ([para("a"), para("b", at=60500, shape=1), para("c", at=2600, shape=1)], {"b": (2, 0, 5)}),
        ([para("a b c", lines=[line(), line(59500, start=2), line(1600, start=4)])], {"b": (2, 0, 0)}),
        ([para("a"), para("b", at=59500), para("c")], {"b": (1, 0, 595), "c": (2, 0, 0)}),
        # Lines in a column that were saved as wide as the body.
        ([para("a", TWO_COLUMNS, shape=2), para("b", shape=2)], {"a": (1, 185, 0), "b": (1, 395, 0)}),
        # An object that passes the foot has gone on if lines run through it, and has stayed if they do not.
        (
            [para(wrapping("in", 9000, y=1400), at=50000), *running("", 51600, 59000), para("b", at=9000)],
            {"in": (2, 0, 0), "b": (2, 0, 90)},
        ),
        ([para(wrapping("in", 9000, y=1400), at=50000), para("b")], {"in": (1, 0, 514), "b": (2, 0, 0)}),
        (
            [para("x", at=48400), para(table(*TALL_ROWS), at=50000), para("a", at=51600), para("b", at=25000)],
            {"r0": (2, 0, 0), "a": (1, 0, 516), "b": (2, 0, 250)},
        ),
        ([para("x", at=48400), beside(table(*TALL_ROWS, saved=10000), at=50000)], {"r0": (1, 0, 500), "r1": (1, 0, 550)}),
        # It may pass the foot by more if lines stand beside it.
        ([para("x", at=39600), para(BESIDE_LINES, lines=[line(41200, left=9000)])], {"in": (1, 0, 412)}),
        ([para("x", at=39600), para(BESIDE_LINES, lines=[line(41200)])], {"in": (2, 0, 0)}),
        # A table keeps its empty line if its first piece ends at the foot.
        ([para("x", at=48400), para(table(*TALL_ROWS, saved=9000), at=50000), para("b", at=25000)], {"r0": (1, 0, 500)}),
        ([para("x", at=48400), para(table(*TALL_ROWS, saved=6000), at=50000), para("b", at=25000)], {"r0": (2, 0, 0)}),
        # A table can push its line into the next column. The lines there leave it no room.
        (
            [para("x", at=48400), para("own", table(TALL_ROWS[0], saved=5000)), para("b", at=1600)],
            {"r0": (1, 0, 500), "own": (2, 0, 0), "b": (2, 0, 16)},
        ),
        ([para("x", at=48400), para("own", table(TALL_ROWS[0], saved=5000)), para("b", at=6600)], {"r0": (2, 0, 16)}),
        (
            [para("x"), para("own", table([cell("in", height=57000)], saved=57000), at=500, shape=1), para("b", at=2100)],
            {"in": (1, 0, 16), "own": (2, 0, 5), "b": (2, 0, 21)},
        ),
        (
            [para("x", at=50000), para("own", *[table(TALL_ROWS[0], saved=5000)] * 2), para("b", at=1600)],
            {"r0": [(2, 0, 32), (2, 0, 82)]},  # only one of them would fit
        ),
        # An object between the lines of its paragraph.
        (
            [beside(table([cell(para("own ", wrapping("in", 9000), lines=[line(), line(10600, start=4)]))]))],
            {"own": (1, 0, 0), "in": (1, 0, 16)},
        ),
        # The first of two tables has pushed the line down, the second has not.
        (
            [para("own", wrapping("in", 50000), table(*TALL_ROWS), at=50000), para("b", at=25000)],
            {"own": (1, 0, 500), "r0": (2, 0, 0), "b": (2, 0, 250)},
        ),
        # A line behind the rest of a table has not been pushed down by its own object.
        (
            [beside(numbered_rows(7), at=20000), para("own", wrapping("in", 20000), at=42000), para("b", at=20000)],
            {"own": (2, 0, 420), "in": (3, 0, 0), "b": (3, 0, 200)},
        ),
        # Nor by one that begins below it, even if the rest is longer than we think.
        (
            [beside(numbered_rows(7), at=20000), para("own", wrapping("in", 5000, y=1100), at=45000)],
            {"own": (2, 0, 450), "in": (2, 0, 461)},
        ),
        # If it is shorter, it is not in the way of the next object.
        ([beside(numbered_rows(7), at=20000), beside(wrapping("in", 5000), at=30000)], {"in": (2, 0, 300)}),
        # An object hides no line of its own, but may lie on an empty one.
        ([para("own", wrapping("in", 9000)), para("b", at=10600)], {"in": (1, 0, 16), "b": (1, 0, 106)}),
        ([para(wrapping("in", 9000)), para("b", at=9000)], {"in": (1, 0, 0)}),
        (
            [para("own", table([cell("in", height=59000)])), beside(wrapping("a", 5000), at=1600), para("b")],
            {"a": (1, 0, 16), "in": (2, 0, 0), "b": (3, 0, 0)},
        ),
        ([para("own", numbered_rows(7)), para("b", at=22000)], {"r0": (1, 0, 36), "b": (2, 0, 220)}),
        ([para("own", wrapping("in", 9000, wrap="TIGHT"))], {"in": (1, 0, 0)}),
        # Objects give way to all that they would hide.
        (
            [beside(*(wrapping(text, 9000, x=x, width=9000, wrap="SQUARE") for text, x in zip("abc", (0, 20000, 0))))],
            {"a": (1, 0, 0), "b": (1, 200, 0), "c": (1, 0, 90)},
        ),
        # But not the rest of a group to its pictures.
        ([beside(GROUP_WITH_PICTURE)], {"in": (1, 0, 0)}),
        # An object that stands in the other column is not in the way of this one.
        (
            [para("a", TWO_COLUMNS, wrapping("in", 59000, x=21000, width=9000, y=1000)), para("b", at=1600)],
            {"in": (1, 210, 10), "b": (1, 0, 16)},
        ),
        # Text may run over the rest of a table that is in front of it, but no page break leads there.
        ([para(numbered_rows(7, textWrap="IN_FRONT_OF_TEXT"), at=20000), para("b", shape=2)], {"b": (2, 395, 0)}),
        ([para(numbered_rows(7, textWrap="IN_FRONT_OF_TEXT"), at=20000), para("b", pageBreak=1)], {"b": (3, 0, 0)}),
        # An object that counts from the page is where the lines leave room for it.
        (
            [*running("x", 0, 59000), para(wrapping("in", 4000, of="PAGE"), at=59200), para("b", at=4000)],
            {"in": (2, 0, 0), "b": (2, 0, 40)},
        ),
        (
            [para("a"), para("own", wrapping("in", 50000, y=10000, of="PAGE")), *running("x", 1600, 20000)],
            {"in": (1, 0, 100), "own": (2, 0, 0)},
        ),
        (
            [*running("x", 0, 9000), para("own", FULL_PAGE), para("b")],
            {"in": (2, -50, -100), "own": (3, 0, 0), "b": (4, 0, 0)},
        ),
        ([para("own", FULL_PAGE), para("b")], {"own": (1, 0, 0), "in": (2, -50, -100), "b": (3, 0, 0)}),
        # A frame stays around its page, and is in the way of nothing.
        ([para("own", wrapping("in", 75000, of="PAPER")), para("b")], {"in": (1, -50, -100), "b": (2, 0, 0)}),
        ([beside(wrapping("", 75000, of="PAPER"), table([cell("in")]))], {"in": (1, 0, 0)}),
        # A table that counts from the paper may fill it.
        ([para(on_paper([cell("", height=75000)], [cell("in")])), para("", at=1600)], {"in": (1, -50, 650)}),
        ([para(on_paper([cell("", height=79500)], [cell("in")])), para("", at=1600)], {"in": (2, -50, 0)}),
        ([para("own", on_paper(*[[cell("", height=3000)]] * 3, [cell("in", height=5000)]))], {"in": (1, -50, -10)}),  # too small for a page
        ([para("a"), para("own", wrapping("in", 9000, y=1600, of="PAGE")), para("b", at=9000)], {"in": (2, 0, 16)}),
    ],
)
def test_the_saved_lines_are_the_witness(body, expected):
    header = styles(paras=[para_shape(), para_shape(before=1000), para_shape("RIGHT")])
    found = starts(document(*body, header=header), degraded=True)
    assert {word: found[word] for word in expected} == expected
