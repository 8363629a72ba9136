// What things cost, as ratios: whatever else keeps the machine busy slows down both sides.
#pragma once

#include <libdeflate.h>
#include <malloc.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <memory>
#include <string>
#include <string_view>

namespace quirebox {

/// The shortest time that each function took to make what it returns, in seconds of the processor. They take turns, so
/// that all of them meet the machine in the same moods.
template <class... Make>
std::array<double, sizeof...(Make)> measure(const Make&... make) {
    constexpr int turns = 15;
    const auto time = [](const auto& make) {
        const std::clock_t start = std::clock();
        [[maybe_unused]] const auto made = make();  // freed when the time has been taken
        return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    };
    std::array<double, sizeof...(Make)> best{time(make)...};
    for (int turn = 1; turn < turns; ++turn) {
        const std::array<double, sizeof...(Make)> times{time(make)...};
        std::ranges::transform(best, times, best.begin(), [](double a, double b) { return std::min(a, b); });
    }
    return best;
}

/// How many bytes more the process held while the function made what it returns.
template <class Make>
std::size_t peak_memory(const Make& make) {
    const auto kilobytes = [](std::string_view name) {
        std::size_t value = 0;
        std::ifstream status("/proc/self/status");
        for (std::string word; status >> word;)
            if (word == name) status >> value;
        return value;
    };
    malloc_trim(0);
    std::ofstream("/proc/self/clear_refs") << 5;  // sets the peak to what is held now
    const std::size_t before = kilobytes("VmRSS:");
    make();
    return (kilobytes("VmHWM:") - before) * 1024;
}

inline void report(const char* work, double time, const char* yardstick, double other, double goal) {
    const double ratio = time / other;
    std::printf("%s: %.2f times %s (%.3g and %.3g ms); goal at most %.1f: %s\n", work, ratio, yardstick, time * 1000,
                other * 1000, goal, ratio <= goal ? "met" : "MISSED");
}

// ---- Yardsticks

inline std::string deflate(std::string_view text) {
    const std::unique_ptr<libdeflate_compressor, decltype(&libdeflate_free_compressor)> codec(
        libdeflate_alloc_compressor(6), libdeflate_free_compressor);
    std::string packed;
    packed.resize_and_overwrite(
        libdeflate_deflate_compress_bound(codec.get(), text.size()), [&](char* data, std::size_t size) {
            return libdeflate_deflate_compress(codec.get(), text.data(), text.size(), data, size);
        });
    return packed;
}

inline std::string inflate(std::string_view packed, std::size_t text_size) {
    const std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> codec(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    std::string text;
    text.resize_and_overwrite(text_size, [&](char* data, std::size_t size) {
        libdeflate_deflate_decompress(codec.get(), packed.data(), packed.size(), data, size, nullptr);
        return size;
    });
    return text;
}

}  // namespace quirebox
