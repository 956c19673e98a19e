#pragma once

#include "geometry/OxGePoint2d.h"

// Transforms points of the plane. The columns are the two axes and the origin. The default is the identity.
class OxGeMatrix2d {
public:
    double entry[3][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};  // row, column

    static const OxGeMatrix2d kIdentity;

    friend constexpr OxGeMatrix2d operator*(const OxGeMatrix2d& a, const OxGeMatrix2d& b) {
        OxGeMatrix2d product;
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 3; ++column)
                product.entry[row][column] = a.entry[row][0] * b.entry[0][column] +
                                             a.entry[row][1] * b.entry[1][column] +
                                             a.entry[row][2] * b.entry[2][column];
        return product;
    }
    friend constexpr OxGePoint2d operator*(const OxGeMatrix2d& m, const OxGePoint2d& p) {
        return {m.entry[0][0] * p.x + m.entry[0][1] * p.y + m.entry[0][2],
                m.entry[1][0] * p.x + m.entry[1][1] * p.y + m.entry[1][2]};
    }
};

inline constexpr OxGeMatrix2d OxGeMatrix2d::kIdentity{};
