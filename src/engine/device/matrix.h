#pragma once

#include "engine/math/quaternion.h"
#include "engine/math/vector.h"

namespace Engine {

/// Four columns, as GL takes them.
struct Matrix {
    float Columns[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    friend Matrix operator*(const Matrix& a, const Matrix& b) {
        Matrix product;
        for (int column = 0; column < 4; ++column) {
            for (int row = 0; row < 4; ++row) {
                float sum = 0;
                for (int i = 0; i < 4; ++i) sum += a.Columns[i][row] * b.Columns[column][i];
                product.Columns[column][row] = sum;
            }
        }
        return product;
    }

    /// From the world into the space of a viewer: x right, y up, z ahead.
    static Matrix View(const Vector3& eye, const Quaternion& rotation) {
        const Quaternion back = rotation.Inverse();
        const Vector3 x = back * Vector3::Right, y = back * Vector3::Up, z = back * Vector3::Forward, o = back * -eye;
        return {{{x.X, x.Y, x.Z, 0}, {y.X, y.Y, y.Z, 0}, {z.X, z.Y, z.Z, 0}, {o.X, o.Y, o.Z, 1}}};
    }
    /// `slopes`: how far the view opens per metre ahead, sideways and upwards.
    static Matrix Perspective(Vector2 slopes, float near, float far) {
        const float depth = far - near;
        return {{{1 / slopes.X, 0, 0, 0},
                 {0, 1 / slopes.Y, 0, 0},
                 {0, 0, (far + near) / depth, 1},
                 {0, 0, -2 * far * near / depth, 0}}};
    }
    /// A box around the viewer, from -half to half.
    static Matrix Parallel(const Vector3& half) {
        return {{{1 / half.X, 0, 0, 0}, {0, 1 / half.Y, 0, 0}, {0, 0, 1 / half.Z, 0}, {0, 0, 0, 1}}};
    }
};

}  // namespace Engine
