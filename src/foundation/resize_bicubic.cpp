/*
 * Makes a smooth grid of heights from the red channel of a texture, each from the 4 by 4 pixels
 * around its place, and roughens it with noise that fades as the city texture's red rises.
 */
#include "foundation/resize_bicubic.h"

namespace game {

double ResizeBicubic::BiCubicKernel(double x) {
    auto cube = [](double y) { return y > 0 ? y * y * y : 0; };
    // The weights are 4/6 at 0 and 1/6 at 1 and -1, which add up to 1. Beyond 2 these four cubes
    // no longer cancel out, hence the 0.
    return x > 2 ? 0 : (cube(x + 2) - 4 * cube(x + 1) + 6 * cube(x) - 4 * cube(x - 1)) / 6;
}

ResizeBicubic::Grid ResizeBicubic::Resize(const Texture& sourceData, std::span<const float> noiseData, const Texture& Cities, int pxstartx, int pxstarty) {
    constexpr int lattice = 72, border = 4;           // the source is sampled a little beyond the grid, which lies in its middle
    double sx = double(sourceData.Width()) / lattice, sy = double(sourceData.Height()) / lattice;
    auto source = [&](int x, int y) { return sourceData.Pixel(std::clamp(x, 0, sourceData.Width() - 1), std::clamp(y, 0, sourceData.Height() - 1)).r; };

    Grid grid(Size);
    for (int row = 0; row < Size; ++row)
        for (int column = 0; column < Size; ++column) {
            int i = row + border, j = column + border;
            // With a source 144 wide, sx is 2: column 0 has j = 4 and x = 7.5, and takes the
            // pixels 6 to 9.
            double y = sy * i - 0.5, x = sx * j - 0.5;
            int gy = int(y), gx = int(x);
            double height = 0;
            for (int a = -1; a <= 2; ++a)
                for (int b = -1; b <= 2; ++b) height += BiCubicKernel(y - gy - a) * BiCubicKernel(b - (x - gx)) * source(gx + b, gy + a);
            if (height > 0) {
                float city = Cities.Sample((float(sx) * float(j) + float(pxstartx)) / 512, (float(sy) * float(i) + float(pxstarty)) / 512).r;
                // A height of 10 with noise 0.2 and city 0.5 becomes 11; where city is 1 the noise
                // does nothing.
                height += height * noiseData[row * Size + column] * (1 - city);
            }
            grid[row][column] = float(height);
        }
    return grid;
}

}  // namespace game
