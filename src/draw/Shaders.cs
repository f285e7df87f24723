namespace Draw;

/// <summary>A shader of ours, made when it is first used in a window.</summary>
public sealed class Program(string? vertex, string fragment)
{
    Shader shader;
    int window;

    public static implicit operator Shader(Program p)
    {
        if (p.window == CardMemory.Window) return p.shader;
        p.shader = Raylib.LoadShaderFromMemory(p.vertex, p.fragment);
        // The library falls back to a plain shader of its own.
        if (p.shader.Id == Rlgl.GetShaderIdDefault()) throw new WindowException("the window cannot draw: the graphics driver refuses its shaders");
        p.window = CardMemory.Window;
        return p.shader;
    }

    readonly string? vertex = vertex;
    readonly string fragment = fragment;
}

/// <summary>The shaders, and setting their values by name.</summary>
public static class Shaders
{
    static readonly Dictionary<(uint, string), int> places = [];
    static Material material;
    static bool hasMaterial;

    /// <summary>A new window knows no shader of an earlier one.</summary>
    public static void OpenWindow()
    {
        places.Clear();
        hasMaterial = false;
    }

    static int Place(Shader shader, string name) =>
        places.TryGetValue((shader.Id, name), out var at) ? at : places[(shader.Id, name)] = Raylib.GetShaderLocation(shader, name);

    public static void Set(Shader shader, string name, float value) => Raylib.SetShaderValue(shader, Place(shader, name), value, ShaderUniformDataType.Float);
    public static void Set(Shader shader, string name, Vector2 value) => Raylib.SetShaderValue(shader, Place(shader, name), value, ShaderUniformDataType.Vec2);
    public static void Set(Shader shader, string name, Vector3 value) => Raylib.SetShaderValue(shader, Place(shader, name), value, ShaderUniformDataType.Vec3);
    public static void Set(Shader shader, string name, Vector4 value) => Raylib.SetShaderValue(shader, Place(shader, name), value, ShaderUniformDataType.Vec4);
    public static void Set(Shader shader, string name, Color c) => Set(shader, name, new Vector4(c.R, c.G, c.B, c.A) / 255);
    /// <summary>The library stores matrices by columns, .NET by rows.</summary>
    public static void Set(Shader shader, string name, Matrix4x4 value) => Raylib.SetShaderValueMatrix(shader, Place(shader, name), Matrix4x4.Transpose(value));
    public static void Set(Shader shader, string name, Texture2D value) => Raylib.SetShaderValueTexture(shader, Place(shader, name), value);

    public static unsafe void Draw(Shader shader, Mesh mesh, Texture2D? texture = null)
    {
        if (!hasMaterial) { material = Raylib.LoadMaterialDefault(); hasMaterial = true; }
        var plain = material.Maps[0].Texture;
        material.Shader = shader;
        if (texture is { } t) material.Maps[0].Texture = t;
        Raylib.DrawMesh(mesh, material, Matrix4x4.Identity);
        material.Maps[0].Texture = plain;
    }

    const string Head = "#version 330\n";

    /// <summary>Moves a unit's points: breath, swing of weapon and arms, cloth behind the back, hover, steps; the values come from Actor. Still pictures leave them at 0.</summary>
    const string Pose = """
        uniform mat4 uPose;
        vec3 pose(vec3 p) {
            vec4 body = uPose[0], loose = uPose[1], walk = uPose[2];
            float up = smoothstep(0.9, 2.2, p.y), wide = max(abs(p.x) - 0.55, 0.0), low = clamp(1.2 - p.y, 0.0, 1.2), leg = clamp(p.x * 5.0, -1.0, 1.0);
            vec3 q = p + vec3(body.w * up, body.y * up + body.z + loose.x * wide, loose.y * wide);
            q.xz += p.xz * body.x * up;
            q.z += walk.x * leg * low - loose.z * smoothstep(0.30, 0.60, -p.z) * max(2.4 - p.y, 0.0) * (1.0 + sin(loose.w + p.y * 2.0 + p.x * 2.0));
            q.y += min(low, 0.6) * max(leg * walk.y, 0.0) + walk.z * up;
            return q;
        }

        """;

    /// <summary>Leaves out what scenery hides: texture0 is the depth of the still layer, uPan where the window lies on it.</summary>
    const string Hide = """
        uniform sampler2D texture0; uniform vec2 uPan; uniform float uHide;
        void hide() { if (uHide > 0.5 && gl_FragCoord.z > texelFetch(texture0, ivec2(gl_FragCoord.xy + uPan), 0).r) discard; }

        """;

    const string SolidVertex = Head + Pose + """
        in vec3 vertexPosition; in vec3 vertexNormal; in vec4 vertexColor; in vec2 vertexTexCoord; in vec4 vertexTangent;
        uniform mat4 uModel, uView; uniform vec3 uEye; uniform float uWidth;
        out vec3 at, normal; out vec4 tint; out vec2 surface;
        void main() {
            vec4 p = uModel * vec4(pose(vertexPosition), 1);
            normal = mat3(uModel) * vertexNormal; tint = vertexColor; surface = vertexTexCoord;
            if (uWidth > 0.0) p.xyz += normalize(mat3(uModel) * vertexTangent.xyz) * uWidth * length(uEye - p.xyz);
            at = p.xyz; gl_Position = uView * p;
        }
        """;

    public static readonly Program Solid = new(SolidVertex, Head + """
        in vec3 at, normal; in vec4 tint; in vec2 surface; out vec4 color;
        uniform vec3 uEye, uKey, uKeyColor, uSky, uBounce, uRim, uHaze, uArea; uniform float uGround, uAlpha; uniform sampler2D texture0;
        float hash(vec2 p) { p = fract(p * vec2(123.34, 345.45)); p += dot(p, p + 34.345); return fract(p.x * p.y); }
        float noise(vec2 p) {
            vec2 i = floor(p), f = fract(p); f = f * f * (3.0 - 2.0 * f);
            return mix(mix(hash(i), hash(i + vec2(1, 0)), f.x), mix(hash(i + vec2(0, 1)), hash(i + vec2(1, 1)), f.x), f.y);
        }
        float cloud(vec2 p) { return noise(p) * 0.55 + noise(p * 2.3 + 7.0) * 0.3 + noise(p * 5.1 + 3.0) * 0.15; }
        void main() {
            vec3 n = normalize(normal), v = normalize(uEye - at), base = pow(tint.rgb, vec3(2.2));
            float open = tint.a, gloss = surface.x, glow = surface.y, lit = 1.0;
            if (uGround > 0.5) {
                vec2 shadow = texture(texture0, (at.xz - uArea.xy) / uArea.z * 0.5 + 0.5).rg;
                lit = 1.0 - shadow.r * 0.92; open *= 1.0 - shadow.g * 0.62;
                if (gloss > 1.5) {                                    // water: tint.a runs from the shore (0) to the middle (1)
                    float w = cloud(at.xz * 1.3 + cloud(at.xz * 0.9) * 1.6), shore = tint.a + (w - 0.5) * 0.22;
                    base = mix(base * 1.5 + vec3(0.02, 0.09, 0.08), base * 0.55, smoothstep(0.1, 0.9, shore));
                    base = mix(base, vec3(0.75, 0.95, 0.95), smoothstep(0.13, 0.09, shore) * 0.8 + smoothstep(0.66, 0.70, w) * 0.35);
                    open = 1.0 - shadow.g * 0.4; gloss = 0.0;
                } else {
                    float grain = cloud(at.xz * 0.55) - 0.5, fine = noise(at.xz * 9.0) - 0.5;
                    base *= 1.0 + grain * 0.34 + fine * 0.07;
                    base = mix(base, base * vec3(0.80, 0.86, 1.0), smoothstep(0.08, 0.20, grain) * 0.5);
                }
            }
            float d = dot(n, uKey);
            float band = (smoothstep(-0.05, 0.03, d) * 0.38 + smoothstep(0.38, 0.48, d) * 0.62) * lit;      // three bands
            vec3 light = mix(uBounce, uSky, n.y * 0.5 + 0.5) * open * open + uKeyColor * band * mix(0.55, 1.0, open);
            vec3 c = base * light;
            vec3 h = normalize(uKey + v), r = reflect(-v, n);
            c += (uKeyColor * smoothstep(0.30, 0.55, pow(max(dot(n, h), 0.0), mix(10.0, 46.0, gloss))) * lit * 0.30
                + mix(base, vec3(1), 0.25) * uSky * smoothstep(0.05, 0.7, r.y) * 0.55) * gloss * open;
            float rim = pow(1.0 - max(dot(n, v), 0.0), 2.2);
            c += uRim * smoothstep(0.34, 0.62, rim) * (0.35 + 0.65 * max(n.y, 0.0)) * (base * 0.8 + 0.10) * open * (1.0 - uGround);
            c = mix(c, base * 1.15 + 0.22 * glow, glow);
            float far = uGround * smoothstep(0.62, 1.25, length((at.xz - uArea.xy) / (uArea.z * vec2(0.62, 1.0))));
            c = mix(c, uHaze, far * 0.85);
            color = vec4(pow(c, vec3(1.0 / 2.2)), uAlpha < 0.5 ? glow : uAlpha < 1.5 ? 1.0 : uGround);
        }
        """);

    public static readonly Program Hull = new(SolidVertex, Head + Hide + """
        in vec3 at; in vec4 tint; out vec4 color; uniform vec3 uInk; uniform float uAlpha;
        void main() { hide(); color = vec4(mix(uInk, tint.rgb * 0.22, 0.45), uAlpha); }
        """);

    /// <summary>Moving units: the light of Solid, computed for each corner; only the bands are sharpened for each pixel.</summary>
    public static readonly Program Unit = new(Head + Pose + """
        in vec3 vertexPosition; in vec3 vertexNormal; in vec4 vertexColor; in vec2 vertexTexCoord;
        uniform mat4 uModel, uView; uniform vec3 uEye, uKey, uKeyColor, uSky, uBounce, uRim; uniform float uFlash;
        out vec3 dim, lit; out float d;
        void main() {
            vec4 p = uModel * vec4(pose(vertexPosition), 1);
            vec3 n = normalize(mat3(uModel) * vertexNormal), v = normalize(uEye - p.xyz), base = vertexColor.rgb * vertexColor.rgb;
            float open = vertexColor.a, gloss = vertexTexCoord.x, glow = vertexTexCoord.y, rim = pow(1.0 - max(dot(n, v), 0.0), 2.2);
            d = dot(n, uKey);
            dim = base * mix(uBounce, uSky, n.y * 0.5 + 0.5) * open * open + mix(base, vec3(1), 0.25) * uSky * smoothstep(0.05, 0.7, reflect(-v, n).y) * 0.55 * gloss * open
                + uKeyColor * smoothstep(0.30, 0.55, pow(max(dot(n, normalize(uKey + v)), 0.0), mix(10.0, 46.0, gloss))) * 0.30 * gloss * open
                + uRim * smoothstep(0.34, 0.62, rim) * (0.35 + 0.65 * max(n.y, 0.0)) * (base * 0.8 + 0.10) * open;
            lit = base * uKeyColor * mix(0.55, 1.0, open) * (1.0 - glow);
            dim = mix(mix(dim, base * 1.15 + 0.22 * glow, glow), vec3(1), uFlash);
            gl_Position = uView * p;
        }
        """, Head + Hide + """
        in vec3 dim, lit; in float d; out vec4 color;
        void main() { hide(); color = vec4(sqrt(dim + lit * (clamp(d * 12.0 + 0.6, 0.0, 1.0) * 0.38 + clamp(d * 10.0 - 3.8, 0.0, 1.0) * 0.62)), 1); }
        """);

    public static readonly Program Shade = new(Head + Pose + """
        in vec3 vertexPosition; uniform mat4 uModel; uniform vec3 uKey, uArea; uniform float uContact; out float high;
        void main() {
            vec3 p = (uModel * vec4(pose(vertexPosition), 1)).xyz; high = p.y;
            vec2 ground = uContact > 0.5 ? p.xz : p.xz - uKey.xz / uKey.y * max(p.y, 0.0);
            gl_Position = vec4((ground - uArea.xy) / uArea.z, 0, 1);
        }
        """, Head + """
        in float high; out vec4 color; uniform float uContact;
        void main() { color = uContact > 0.5 ? vec4(0, clamp(1.15 - high * 0.75, 0.0, 1.0), 0, 1) : vec4(1, 0, 0, 1); }
        """);

    public static readonly Program Light = new(Head + """
        in vec3 vertexPosition; in vec4 vertexColor; in vec2 vertexTexCoord; uniform mat4 uModel, uView; out vec4 tint; out vec2 fade;
        void main() { tint = vertexColor; fade = vertexTexCoord; gl_Position = uView * uModel * vec4(vertexPosition, 1); }
        """, Head + Hide + """
        in vec4 tint; in vec2 fade; out vec4 color; uniform float uStrength;
        void main() { hide(); float r = length(fade), f = max(0.0, 1.0 - r); color = vec4(tint.rgb, tint.a * uStrength * (r > 0.0 ? f * f * (3.0 - 2.0 * f) : 1.0)); }
        """);

    const string Flat = Head + "in vec2 fragTexCoord; in vec4 fragColor; out vec4 color; uniform sampler2D texture0;\n";

    /// <summary>Red may be softened by another amount than green and blue.</summary>
    public static readonly Program Blur = new(null, Flat + """
        uniform vec2 uStep, uReach;
        void main() {
            vec3 sum = vec3(0); float weight = 0.0;
            for (int i = -12; i <= 12; i++) {
                float t = float(i) / 12.0, w = exp(-t * t * 3.0);
                sum += w * vec3(texture(texture0, fragTexCoord + uStep * uReach.x * t).r, texture(texture0, fragTexCoord + uStep * uReach.y * t).gb);
                weight += w;
            }
            color = vec4(sum / weight, 1);
        }
        """);

    /// <summary>Softens edges by about two points.</summary>
    public static readonly Program Soften = new(null, Flat + """
        uniform vec2 uStep;
        void main() {
            vec2 a = uStep * vec2(1, 0.4), b = uStep * vec2(-0.4, 1);
            color = (texture(texture0, fragTexCoord + a) + texture(texture0, fragTexCoord - a) + texture(texture0, fragTexCoord + b) + texture(texture0, fragTexCoord - b)) / 4.0;
        }
        """);

    /// <summary>Keeps what glows; the scene's alpha says how much.</summary>
    public static readonly Program Bright = new(null, Flat + """
        uniform vec2 uStep;
        void main() {
            vec3 sum = vec3(0);
            for (int y = -2; y < 2; y++) for (int x = -2; x < 2; x++) { vec4 c = texture(texture0, fragTexCoord + uStep * (vec2(x, y) + 0.5)); sum += c.rgb * min(c.a, 1.0); }
            color = vec4(sum / 16.0, 1);
        }
        """);

    /// <summary>Contrast for cut-out pictures, which have no glow and no vignette.</summary>
    public static readonly Program Copy = new(null, Flat + """
        void main() { vec4 c = texture(texture0, fragTexCoord); c.rgb = mix(vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), c.rgb, 1.12); color = vec4(mix(c.rgb, c.rgb * c.rgb * (3.0 - 2.0 * c.rgb), 0.45), c.a); }
        """);

    public static readonly Program Grade = new(null, Flat + """
        uniform sampler2D uGlow;
        void main() {
            vec3 c = texture(texture0, fragTexCoord).rgb + texture(uGlow, fragTexCoord).rgb * 0.85;
            c = mix(vec3(dot(c, vec3(0.3, 0.59, 0.11))), c, 1.08);
            c = mix(c, c * c * (3.0 - 2.0 * c), 0.25);
            vec2 q = fragTexCoord - 0.5; float edge = smoothstep(0.30, 0.78, length(q * vec2(1.0, 0.95)));
            color = vec4(mix(c, c * vec3(0.42, 0.40, 0.60), edge * 0.8), 1);
        }
        """);

    /// <summary>Puts a live picture together: the still layer, shade of units on its ground, the moving layer, colours as in Grade.</summary>
    public static readonly Program Compose = new(null, Flat + """
        uniform sampler2D uMoving, uShade; uniform vec3 uGroundX, uGroundY, uGround0; uniform vec4 uWindow;
        void main() {
            vec4 still = texture(texture0, fragTexCoord * uWindow.xy + uWindow.zw), moving = texture(uMoving, fragTexCoord);
            vec3 g = uGroundX * fragTexCoord.x + uGroundY * fragTexCoord.y + uGround0;
            vec2 shade = texture(uShade, g.xy / g.z).rg * still.a;
            vec3 c = still.rgb * (1.0 - vec3(0.38, 0.345, 0.265) * shade.r) * (1.0 - 0.30 * shade.g) * (1.0 - moving.a) + moving.rgb;
            c = mix(vec3(dot(c, vec3(0.3, 0.59, 0.11))), c, 1.08);
            c = mix(c, c * c * (3.0 - 2.0 * c), 0.25);
            vec2 q = fragTexCoord - 0.5; float edge = smoothstep(0.30, 0.78, length(q * vec2(1.0, 0.95)));
            color = vec4(mix(c, c * vec3(0.42, 0.40, 0.60), edge * 0.8), 1);
        }
        """);

    /// <summary>One interface shape with smooth edges: rounded, cut or hexagonal corners, gradient, border, top light, soft shadow, filled arc.</summary>
    public static readonly Program Shape = new(null, Flat + """
        uniform vec2 uSize; uniform float uPad, uKind, uCorner, uBorder, uSoft, uSheen, uArc; uniform vec4 uTop, uLow, uEdge;
        float box(vec2 p, vec2 b) { vec2 q = abs(p) - b; return length(max(q, 0.0)) + min(max(q.x, q.y), 0.0); }
        float shape(vec2 p, vec2 b) {
            if (uKind < 0.5) return box(p, b - uCorner) - uCorner;
            if (uKind < 1.5) { vec2 q = abs(p); return max(box(p, b), (q.x + q.y - b.x - b.y + uCorner) * 0.7071); }
            vec2 q = abs(p); return max(q.y - b.y, (q.x * b.y * 2.0 + q.y * b.x - b.x * b.y * 2.0) / length(vec2(b.y * 2.0, b.x)));      // flat-top hexagon
        }
        void main() {
            vec2 p = (fragTexCoord - 0.5) * (uSize + uPad * 2.0), b = uSize * 0.5;
            float d = shape(p, b), t = clamp(p.y / uSize.y + 0.5, 0.0, 1.0);
            float inside = uSoft > 0.0 ? pow(clamp(0.5 - d / (uSoft * 2.0), 0.0, 1.0), 1.6) : clamp(0.5 - d, 0.0, 1.0);
            vec4 c = mix(uTop, uLow, t);
            if (uSheen > 0.0) c.rgb += uSheen * (smoothstep(2.5, 0.5, abs(d + uBorder + 1.5)) * smoothstep(0.25, 0.0, t) + 0.22 * smoothstep(0.5, 0.46, t));
            if (uBorder > 0.0) c = mix(c, uEdge, clamp(d + uBorder + 0.5, 0.0, 1.0) * uEdge.a);
            if (uArc > 0.0 && uArc < 1.0) { float a = atan(p.x, -p.y) / 6.2831853; inside *= step(a < 0.0 ? a + 1.0 : a, uArc); }
            color = vec4(c.rgb, c.a * inside) * fragColor;
        }
        """);
}
