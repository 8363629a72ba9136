/*
 * Builds the errors that end an operation and holds the checks that several operations can share.
 * Constructing an OpsError looks up the hint for its code in a fixed table, so throwing code gives
 * just code and message. The refusal of lost meaning sorts warnings first and attaches them to the
 * error as JSON.
 */
#include "ops/error.h"

#include "json/engines.h"
#include "ops/warning.h"

namespace quirebox::ops {

namespace {

using enum ErrorCode;

// The front end whose commands some hints name is the command line.
constexpr struct {
    ErrorCode code;
    std::string_view text;
} hints[] = {
    // clang-format off
    {UPSTREAM_UNMAPPED, "이 버전의 quirebox 가 모르는 상류 오류입니다 — 업그레이드하거나 이슈로 보고하세요"},
    {PRESET_NOT_FOUND, "사용 가능한 프리셋 목록은 `templates` 연산으로 확인하세요"},
    {DECODE_FAILED, "Check that the file is a valid HWPX document"},
    {ENCODE_SEMANTIC_LOSS, "재인코드가 의미를 잃어 바이트를 내지 않았습니다 (fail-closed) — 경고 목록을 확인하세요"},
    {NO_FONTS, "문서에 글꼴 정의가 없습니다 — `validate` 로 구조를 확인하세요"},
    {EMPTY_FIELD_VALUE, "빈 값 채우기는 미지원 — 값을 지우려면 한컴에서 편집하세요"},
    {FIELD_NAME_AMBIGUOUS, "같은 이름의 누름틀이 여러 개라 대상이 모호합니다 — 문서에서 이름을 유일하게 하세요"},
    {FIELD_NOT_FILLABLE, "병합-run 모호 필드 또는 빈 본문 — 한컴에서 재저장하거나 원본을 base 로 준 `from-json` 으로 재생성하세요"},
    {TABLE_GRID_INVALID, "이 표는 셀 span 이 well-formed 격자를 이루지 않아 주소 지정이 불가합니다"},
    {CELL_LABEL_AMBIGUOUS, "라벨이 여러 셀과 일치합니다 — 좌표(at)로 직접 지정하세요"},
    {CELL_HAS_NON_TEXT_CONTENT, "표/이미지/컨트롤이 든 셀은 파괴 방지를 위해 교체를 거부합니다"},
    {CELL_TARGET_CONFLICT, "바깥 셀 교체가 다른 편집이 노리는 중첩 표를 파괴합니다"},
    {INPUT_NOT_ROUNDTRIP_SAFE, "이 입력은 무손실 재인코드가 증명되지 않아 편집을 거부합니다 (fail-closed)"},
    {INPUT_ENTRIES_NOT_CARRIED, "재인코드 시 유실될 ZIP 엔트리가 있어 거부합니다 (fail-closed) — 텍스트는 `to-json`(section) → 편집 → `patch`, 누름틀은 `fill` 로 바꾸세요 (둘 다 원본 엔트리를 보존합니다)"},
    {STAMP_SOURCE_HASH_MISMATCH, "문서가 변경됐습니다 — `stamp-plan` 을 다시 실행해 맵을 갱신하세요"},
    {STAMP_LABEL_DRIFT, "문서가 변경됐습니다 — `stamp-plan` 을 다시 실행해 맵을 갱신하세요"},
    {STAMP_SPEC_STALE, "문서가 변경됐습니다 — `stamp-plan` 을 다시 실행해 맵을 갱신하세요"},
    {STAMP_DELTA_MISMATCH, "산출물 검증 실패 — 코덱 버그 가능성이 있어 무출력으로 거부했습니다"},
    {SELF_VERIFY_FAILED, "산출물 검증 실패 — 코덱 버그 가능성이 있어 무출력으로 거부했습니다"},
    {STAMP_CELL_NOT_EMPTY, "클래스-B 대상은 whitespace-only 빈 셀이어야 합니다"},
    {STAMP_HINT_BLANK, "빈 셀엔 마커가 없어 hint 가 필수입니다 (plan 의 suggested_hint 참고)"},
    {STAMP_CANDIDATE_UNCOVERED, "모든 무가드 후보는 이름을 붙이거나 ignore 로 명시해야 합니다"},
    // clang-format on
};

// Searches from the top, and the first entry with the code wins. A code without an entry gives an
// empty hint. The views point at string literals, so they outlive every error that holds them.
std::string_view hint_for_error_code(ErrorCode code) {
    for (const auto& hint : hints)
        if (hint.code == code) return hint.text;
    return {};
}

}  // namespace

OpsError::OpsError(ErrorCode code, const std::string& message)
    : Failure(message), code(code), hint(hint_for_error_code(code)) {}

// Only builds the error; the caller has to throw it.
OpsError invalid_input(const std::string& text, ErrorCode code) { return {code, "invalid input: " + text}; }

// Indices count from 0: of 3 sections, 2 passes and 3 throws. A document without sections refuses
// every index.
void require_section(std::uint64_t index, std::size_t count) {
    if (index >= count)
        throw OpsError(SECTION_OUT_OF_RANGE, "Section " + std::to_string(index) + " does not exist (document has " +
                                                 std::to_string(count) + " sections)");
}

struct Diagnostics {
    RECORD(Diagnostics, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");  ///< those of lost meaning
    FIELD(std::vector<WarningRecord>, others, required, "");
};
EXCHANGE(Diagnostics);

// The two lists are judged differently. Of the reading warnings only left-out content counts, and
// the others are not reported here. Of the writing warnings three kinds count as lost meaning, and
// the rest are kept in `others` as context for the caller.
void refuse_lost_meaning(const HwpxDecodeWarnings& read, const std::vector<HwpxWarning>& written) {
    Diagnostics diagnostics;
    for (const auto& warning : read)
        if (std::holds_alternative<ContentLeftOut>(warning)) diagnostics.warnings.push_back(render_warning(warning));
    for (const auto& warning : written) {
        const bool lost = std::holds_alternative<NoteHeadSkipped>(warning) ||
                          std::holds_alternative<NoteRestartIgnored>(warning) ||
                          std::holds_alternative<ContentLeftOut>(warning);
        (lost ? diagnostics.warnings : diagnostics.others).push_back(render_warning(warning));
    }
    // Warnings in `others` alone do not stop the operation, and they are dropped here.
    if (diagnostics.warnings.empty()) return;
    std::string message = "encode produced semantic-loss warnings (fail-closed)";
    // The first warning follows a colon and later ones a semicolon: "... (fail-closed): CODE_A:
    // text; CODE_B: text".
    std::string_view separator = ": ";
    for (const auto& warning : diagnostics.warnings) {
        message.append(separator).append(warning.code).append(": ").append(warning.message);
        separator = "; ";
    }
    OpsError error(ENCODE_SEMANTIC_LOSS, message);
    // Set after construction, since the constructor fills just message, code and hint. It carries
    // both lists, so the caller also sees the warnings that did not cause the refusal.
    error.diagnostics = to_json(diagnostics);
    throw error;
}

}  // namespace quirebox::ops
