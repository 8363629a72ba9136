// The pictures and charts of a file, by the numbers with which objects and fills name them.
#pragma once

#include <cstdint>
#include <expected>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/control.h"
#include "core/picture_size.h"
#include "hwp5/container/container.h"
#include "hwp5/records/styles.h"
#include "hwpx/copy_room.h"

namespace quirebox::hwp5 {

inline constexpr std::string_view missing_image = "missing_image_asset_for_binary_data_id={}";

struct Hwp5ImageAsset {
    std::string name;  ///< "BIN0001.png"
    ImageFormat format{};
    std::string data;
    PictureSize size;  ///< by its pixels; zeros when it has none
    bool is_shown = false;
};

/// A number is the place of a record among all BinData records, from 1.
class Assets {
public:
    /// Takes the pictures out of the container. Throws Hwp5Error for a damaged one.
    Assets(const std::vector<record::BinData>& records, Hwp5Container& container);

    /// Null for pictures outside the file and for formats that packages do not hold.
    Hwp5ImageAsset* image(std::uint16_t number);
    /// The chart in an OLE object, without size and place; else why the object must be dropped. Throws Hwp5Error when
    /// the file's budget is spent.
    std::expected<control::EmbeddedChart, std::string> chart(std::uint16_t number);

    std::map<std::string, std::string> take_shown_images();

private:
    const record::BinData* find(std::uint16_t number) const;

    const std::vector<record::BinData>& records_;
    Hwp5Container& container_;
    CopyRoom chart_room_;
    // By the names of their streams, which any number of records may share.
    std::map<std::string, Hwp5ImageAsset> images_;
    std::map<std::string, std::expected<control::EmbeddedChart, std::string>> charts_;
};

}  // namespace quirebox::hwp5
