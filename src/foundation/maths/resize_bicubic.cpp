/*
 * Resamples the red channel with a four by four B-spline kernel, then adds noise in proportion to
 * the height, damped by the cities texture.
 */
#include "foundation/maths/resize_bicubic.h"

namespace game {

double ResizeBicubic::BiCubicKernel(double x) {
    auto cube = [](double y) { return y > 0 ? y * y * y : 0; };
    // Gives 2/3 at 0 and 1/6 at 1 or -1. The cut at 2 is needed: the sum leaves out the term that
    // would bring it back to zero there.
    return x > 2 ? 0 : (cube(x + 2) - 4 * cube(x + 1) + 6 * cube(x) - 4 * cube(x - 1)) / 6;
}

ResizeBicubic::Grid ResizeBicubic::Resize(const Texture& sourceData, std::span<const float> noiseData, const Texture& Cities,
                                          int pxstartx, int pxstarty) {
    constexpr int lattice = 72, border = 4;           // the source is sampled a little beyond the grid, which lies in its middle
    int width = sourceData.Width(), height = sourceData.Height();
    double sx = double(width) / lattice, sy = double(height) / lattice;
    // Neighbours beyond the edge repeat the edge pixel.
    auto source = [&](int x, int y) { return sourceData.Pixel(std::clamp(x, 0, width - 1), std::clamp(y, 0, height - 1)).r; };

    Grid grid(Size);
    for (int row = 0; row < Size; ++row)
        for (int column = 0; column < Size; ++column) {
            int i = row + border, j = column + border;
            // Half a pixel less, as pixel centres lie at halves: with sx 2, column 0 has j 4 and x
            // 7.5, between pixels 7 and 8.
            double y = sy * i - 0.5, x = sx * j - 0.5;
            int gy = int(y), gx = int(x);
            double sample = 0;
            for (int a = -1; a <= 2; ++a)
                for (int b = -1; b <= 2; ++b) sample += BiCubicKernel(y - gy - a) * BiCubicKernel(b - (x - gx)) * source(gx + b, gy + a);
            if (sample > 0) {
                float u = (float(sx) * float(j) + float(pxstartx)) / 512, v = (float(sy) * float(i) + float(pxstarty)) / 512;
                // A height of 0.5 with noise 0.2 and a city value of 0.25 becomes 0.575. noiseData
                // is read row by row and must hold Size * Size values.
                sample += sample * noiseData[row * Size + column] * (1 - Cities.Sample(u, v).r);
            }
            grid[row][column] = float(sample);
        }
    return grid;
}

}  // namespace game
