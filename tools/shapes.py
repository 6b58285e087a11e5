"""Models things from code, for the scripts in content/Models.

Metres; x right, y up, z forward. A Model collects triangles, grouped by material, and writes them as an .obj file.
Which way round a triangle is follows from its normals, so nobody has to think about it."""
from math import asin, atan2, ceil, cos, degrees, hypot, pi, radians, sin, sqrt, tau


class Vec(tuple):
    __slots__ = ()

    def __new__(cls, x, y=None, z=None):
        return tuple.__new__(cls, (x, y, z) if y is not None else x)

    x = property(lambda v: v[0])
    y = property(lambda v: v[1])
    z = property(lambda v: v[2])

    def __add__(a, b): return Vec(a[0] + b[0], a[1] + b[1], a[2] + b[2])
    def __sub__(a, b): return Vec(a[0] - b[0], a[1] - b[1], a[2] - b[2])
    def __mul__(a, f): return Vec(a[0] * f, a[1] * f, a[2] * f)
    def __neg__(a): return Vec(-a[0], -a[1], -a[2])
    def dot(a, b): return a[0] * b[0] + a[1] * b[1] + a[2] * b[2]
    def cross(a, b): return Vec(a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0])
    def length(a): return sqrt(a.dot(a))

    def unit(a):
        size = a.length()
        return a * (1 / size) if size > 1e-9 else a


def mix(a, b, t): return a + (b - a) * t
def clamp(v, low=0.0, high=1.0): return max(low, min(high, v))


def smooth(a, b, v):
    """0 before a, 1 after b, and no corner between."""
    t = clamp((v - a) / (b - a))
    return t * t * (3 - 2 * t)


def along(keys, t):
    """A value between (place, value) keys, on a curve that neither overshoots nor has corners."""
    keys = sorted(keys)
    if t <= keys[0][0]: return keys[0][1]
    if t >= keys[-1][0]: return keys[-1][1]
    i = next(i for i in range(len(keys) - 1) if t <= keys[i + 1][0])
    def slope(k):
        if k in (0, len(keys) - 1): return None
        (x0, y0), (x1, y1), (x2, y2) = keys[k - 1:k + 2]
        a, b = (y1 - y0) / (x1 - x0), (y2 - y1) / (x2 - x1)
        return 0 if a * b <= 0 else 2 * a * b / (a + b)
    (x0, y0), (x1, y1) = keys[i], keys[i + 1]
    width, straight = x1 - x0, (y1 - y0) / (x1 - x0)
    m0, m1 = slope(i), slope(i + 1)
    m0 = (3 * straight - m1) / 2 if m0 is None and m1 is not None else straight if m0 is None else m0
    m1 = (3 * straight - m0) / 2 if m1 is None else m1
    s = (t - x0) / width
    return y0 * (1 + 2 * s) * (1 - s) ** 2 + m0 * width * s * (1 - s) ** 2 + y1 * s * s * (3 - 2 * s) + m1 * width * s * s * (s - 1)


def color(text):
    """"#FFBE45" as three parts of 1."""
    return tuple(int(text[i:i + 2], 16) / 255 for i in (1, 3, 5))


WHITE = (1, 1, 1)


class Model:
    def __init__(self):
        self.vertices, self.parts = [], {}

    def vertex(self, at, normal, tint=WHITE, uv=None):
        self.vertices.append((at, normal.unit(), tint, uv))
        return len(self.vertices) - 1

    def triangle(self, material, a, b, c):
        va, vb, vc = (self.vertices[i] for i in (a, b, c))
        front = (vb[0] - va[0]).cross(vc[0] - va[0])
        if front.dot(front) < 1e-14: return
        if front.dot(va[1] + vb[1] + vc[1]) < 0: b, c = c, b
        self.parts.setdefault(material, []).append((a, b, c))

    def quad(self, material, a, b, c, d):
        self.triangle(material, a, b, c)
        self.triangle(material, a, c, d)

    def grid(self, material, rows, tint=WHITE, normal=None, outside=None, closed=False):
        """A skin over rows of points. tint(point) and normal(row, column) may be functions. Without normals they follow from the
        neighbours, and `outside`, a point within or a direction, says which side is out."""
        height, width = len(rows), len(rows[0])
        def at(i, j): return rows[max(0, min(height - 1, i))][j % width if closed else max(0, min(width - 1, j))]
        def found(i, j):
            n = (at(i + 1, j) - at(i - 1, j)).cross(at(i, j + 1) - at(i, j - 1))
            if n.length() < 1e-7:                     # a tip: look from the next row
                k = i + 1 if i < height / 2 else i - 1
                n = (at(k + 1, j) - at(k - 1, j)).cross(at(k, j + 1) - at(k, j - 1))
            return n.unit()
        normals = [[(normal or found)(i, j) for j in range(width)] for i in range(height)]
        if not normal and outside:
            total = sum(outside(rows[i][j]).dot(normals[i][j]) for i in range(height) for j in range(width))
            if total < 0: normals = [[-n for n in row] for row in normals]
        made = [[self.vertex(p, n, tint(p) if callable(tint) else tint) for p, n in zip(*both)] for both in zip(rows, normals)]
        for i in range(height - 1):
            for j in range(width if closed else width - 1):
                k = (j + 1) % width
                self.quad(material, made[i][j], made[i + 1][j], made[i + 1][k], made[i][k])

    def flat(self, material, corners, normal, tint=WHITE):
        """A convex face."""
        made = [self.vertex(c, normal, tint(c) if callable(tint) else tint) for c in corners]
        for i in range(1, len(made) - 1): self.triangle(material, made[0], made[i], made[i + 1])

    def box(self, material, a, b, tint=WHITE):
        """Between two opposite corners."""
        low, high = Vec(map(min, a, b)), Vec(map(max, a, b))
        for axis in range(3):
            u, v = (axis + 1) % 3, (axis + 2) % 3
            for side, way in ((low, -1), (high, 1)):
                corners = []
                for p, q in ((low, low), (high, low), (high, high), (low, high)):
                    c = [0, 0, 0]
                    c[axis], c[u], c[v] = side[axis], p[u], q[v]
                    corners.append(Vec(c))
                self.flat(material, corners, Vec([way * (i == axis) for i in range(3)]), tint)

    def lathe(self, material, profile, center=Vec(0, 0, 0), axis="z", segments=32, tint=WHITE):
        """Turns (place along the axis, radius) points around it. Going forwards draws an outside, going back an inside. A sharp
        edge is a point given twice."""
        def place(p, r, angle):
            a, b = r * cos(angle), r * sin(angle)
            return Vec(a, b, p) if axis == "z" else Vec(p, a, b) if axis == "x" else Vec(a, p, b)
        runs = [[]]
        for p in profile:
            if runs[-1] and p == runs[-1][-1]: runs.append([])
            runs[-1].append(p)
        for run in runs:
            def normal(i, j):
                (p0, r0), (p1, r1) = run[max(0, i - 1)], run[min(len(run) - 1, i + 1)]
                return place(r0 - r1, p1 - p0, tau * j / segments)
            rows = [[center + place(p, r, tau * j / segments) for j in range(segments)] for p, r in run]
            self.grid(material, rows, tint, normal, closed=True)

    def rod(self, material, a, b, radius, end=None, segments=10, tint=WHITE):
        """A round bar from a to b, `end` its radius there."""
        a, b = Vec(a), Vec(b)
        way = (b - a).unit()
        u = way.cross(Vec(0, 0, 1) if abs(way.z) < 0.9 else Vec(0, 1, 0)).unit()
        v = way.cross(u)
        around = [u * cos(tau * j / segments) + v * sin(tau * j / segments) for j in range(segments)]
        ends = (a, radius, -way), (b, radius if end is None else end, way)
        self.grid(material, [[p + n * r for n in around] for p, r, _ in ends], tint, lambda i, j: around[j], closed=True)
        for p, r, n in ends: self.flat(material, [p + q * r for q in around], n, tint)

    def patch(self, material, outline, onto, rings=4, tint=WHITE):
        """Lays a convex shape of (a, b) corners onto a surface: onto(a, b) answers a point and its normal."""
        middle = (sum(p[0] for p in outline) / len(outline), sum(p[1] for p in outline) / len(outline))
        def point(p, size):
            at, normal = onto(mix(middle[0], p[0], size), mix(middle[1], p[1], size))
            return self.vertex(at, normal, tint)
        rows = [[point(p, (i + 1) / rings) for p in outline] for i in range(rings)]
        center = point(middle, 1)
        for j in range(len(outline)):
            k = (j + 1) % len(outline)
            self.triangle(material, center, rows[0][j], rows[0][k])
            for i in range(rings - 1): self.quad(material, rows[i][j], rows[i + 1][j], rows[i + 1][k], rows[i][k])

    def glow(self, at, radius, tint, material="Glow"):
        """A point of light, for the shader "glow": a square that always faces the camera."""
        first = len(self.vertices)
        for corner in ((0, 0), (0, 1), (1, 1), (1, 0)): self.vertices.append((Vec(at), Vec(radius, 0, 0), tint, corner))
        self.parts.setdefault(material, []).extend([(first, first + 1, first + 2), (first, first + 2, first + 3)])

    def about(self, pivot, x=Vec(1, 0, 0)):
        """The same, seen from a hinge at `pivot` along `x`. Answers where a node must stand for it: position and rotation."""
        roll, yaw = asin(x.y), atan2(-x.z, x.x)
        y = Vec(-sin(roll) * cos(yaw), cos(roll), sin(roll) * sin(yaw))
        z = Vec(sin(yaw), 0, cos(yaw))
        def seen(v): return Vec(v.dot(x), v.dot(y), v.dot(z))
        self.vertices = [(seen(p - pivot), seen(n), t, uv) for p, n, t, uv in self.vertices]
        return {"position": [round(v, 3) for v in pivot], "rotation": [0, round(degrees(yaw), 2), round(degrees(roll), 2)]}

    def write(self, file, materials):
        """One part for each material, in this order."""
        unknown = set(self.parts) - set(materials)
        assert not unknown, f"{file}: no place for {unknown}"
        lines = []
        # The file format looks along -z.
        for p, n, t, uv in self.vertices:
            lines.append("v %.4f %.4f %.4f" % (p[0], p[1], -p[2]) + ("" if t == WHITE else " %.3f %.3f %.3f" % tuple(t)))
            lines.append("vn %.3f %.3f %.3f" % (n[0], n[1], -n[2]))
            if uv: lines.append("vt %.4f %.4f" % tuple(uv))
        uvs = all(v[3] for v in self.vertices)
        corner = "%d/%d/%d" if uvs else "%d//%d"
        for material in materials:
            if material not in self.parts: continue
            lines.append("usemtl " + material)
            for triangle in self.parts[material]:
                lines.append("f " + " ".join(corner % ((i + 1,) * (3 if uvs else 2)) for i in reversed(triangle)))
        with open(file, "w") as out: out.write("\n".join(lines) + "\n")


def rounded(width, height, radius, steps=4, middle=(0, 0)):
    """The outline of a rounded rectangle."""
    points = []
    for corner, (x, y) in enumerate(((1, 1), (-1, 1), (-1, -1), (1, -1))):
        for i in range(steps + 1):
            angle = (corner + i / steps) * pi / 2
            points.append((middle[0] + x * (width / 2 - radius) + radius * cos(angle),
                           middle[1] + y * (height / 2 - radius) + radius * sin(angle)))
    return points


def soften(corners, share=0.15, steps=3):
    """A shape with its corners rounded: each gives up this share of its sides."""
    points = []
    for i, b in enumerate(corners):
        first, last = [tuple(mix(b[n], e[n], share) for n in (0, 1)) for e in (corners[i - 1], corners[(i + 1) % len(corners)])]
        for k in range(steps + 1):
            t = k / steps
            points.append(tuple(mix(mix(first[n], b[n], t), mix(b[n], last[n], t), t) for n in (0, 1)))
    return points


def cut(outline, most):
    """The same outline with more points, none further apart than this: so it can follow a bent surface."""
    points = []
    for i, a in enumerate(outline):
        b = outline[(i + 1) % len(outline)]
        count = max(1, ceil(hypot(b[0] - a[0], b[1] - a[1]) / most))
        points += [(mix(a[0], b[0], k / count), mix(a[1], b[1], k / count)) for k in range(count)]
    return points
