namespace Draw;

/// <summary>
/// Scenes are lit by one warm light in three bands, cool light from the sky and a rim. Corners bring colour and free sky, gloss and glow,
/// the direction of the outline and their bone.
/// </summary>
internal static class SceneShaders
{
    public const int MostBones = 32;

    private const string Head = """
        #version 330
        uniform mat4 uView; uniform vec3 uEye, uKey, uKeyColor, uSky, uBounce, uRim;

        """;

    private const string Corner = """
        in vec3 vertexPosition, vertexNormal; in vec4 vertexColor, vertexTexCoord, vertexTangent;
        uniform mat4 uBones[32];
        mat4 bone() { return uBones[int(vertexTangent.w * 32767.0 + 0.5)]; }

        """;

    /// <summary>Leaves out pixels that the still layer hides. That layer may have been drawn from another place of the camera.</summary>
    private const string Hide = """
        in vec4 behind; uniform sampler2D texture1; uniform float uHide;
        void hide() {
            if (uHide < 0.5) return;
            vec3 p = behind.xyz / behind.w;
            if (p.z > texture(texture1, p.xy).r + 0.00002) discard;
        }

        """;

    /// <summary>
    /// For everything that stands still: light computed for each pixel, and shadows on the ground. Alpha is 1 on the ground. There are separate shaders for solids, ground and water, because without a graphics card everything in a shader is computed for each pixel, needed or not.
    /// </summary>
    public static readonly Program[] Still = [StillOf(0), StillOf(1), StillOf(2)];

    private static Program StillOf(int kind) => new(Head + Corner + """
        out vec3 at, normal; out vec4 tint; out vec2 surface;
        void main() {
            mat4 m = bone(); vec4 p = m * vec4(vertexPosition, 1);
            normal = mat3(m) * vertexNormal; tint = vertexColor; surface = vertexTexCoord.xy; at = p.xyz; gl_Position = uView * p;
        }
        """, Head + $"const float kind = {kind}.0;\n" + """
        in vec3 at, normal; in vec4 tint; in vec2 surface; out vec4 color;
        uniform vec3 uHaze, uArea; uniform vec4 uColor; uniform sampler2D texture0;
        float hash(vec2 p) { p = fract(p * vec2(123.34, 345.45)); p += dot(p, p + 34.345); return fract(p.x * p.y); }
        float noise(vec2 p) {
            vec2 i = floor(p), f = fract(p); f = f * f * (3.0 - 2.0 * f);
            return mix(mix(hash(i), hash(i + vec2(1, 0)), f.x), mix(hash(i + vec2(0, 1)), hash(i + vec2(1, 1)), f.x), f.y);
        }
        float cloud(vec2 p) { return noise(p) * 0.55 + noise(p * 2.3 + 7.0) * 0.3 + noise(p * 5.1 + 3.0) * 0.15; }
        void main() {
            vec3 n = normalize(normal), v = normalize(uEye - at), base = pow(tint.rgb * uColor.rgb, vec3(2.2));
            float open = tint.a, gloss = surface.x, glow = surface.y, lit = 1.0, ground = min(kind, 1.0);
            if (kind > 0.5) {
                vec2 spot = (at.xz - uArea.xy) / uArea.z;
                vec2 shadow = texture(texture0, spot * 0.5 + 0.5).rg * step(max(abs(spot.x), abs(spot.y)), 0.995);
                lit = 1.0 - shadow.r * 0.92; open *= 1.0 - shadow.g * 0.62;
                if (kind > 1.5) {                                    // water: tint.a runs from the shore (0) to the middle (1)
                    float w = cloud(at.xz * 0.9), shore = tint.a + (w - 0.5) * 0.2;
                    // Foam lies along the bank, and a broken line of it follows farther out.
                    if (gloss > 3.0) {                               // a lake or the sea is wider, and steps back behind the board
                        float far = tint.a * 8.0 - 1.0 + (w - 0.5) * 1.1;
                        float line = smoothstep(0.2, 0.06, abs(far - 1.25)) * smoothstep(0.4, 0.56, w);
                        base = mix(mix(base * 1.7 + vec3(0.0, 0.02, 0.02), base, smoothstep(0.2, 1.9, far)), base * 0.62, smoothstep(1.6, 5.5, far));
                        base = mix(base, vec3(0.34, 0.51, 0.57), smoothstep(0.42, 0.24, far) * smoothstep(-1.1, -0.3, far) * 0.8 + line * 0.4);
                    } else {
                        float line = smoothstep(0.09, 0.0, abs(shore - 0.52)) * smoothstep(0.44, 0.6, w);
                        base = mix(base * 1.5 + vec3(0.02, 0.09, 0.08), base * 0.6, smoothstep(0.1, 0.9, shore));
                        base = mix(base, vec3(0.66, 0.9, 0.9), smoothstep(0.34, 0.06, shore) * 0.6 + line * 0.3);
                    }
                    open = 1.0 - shadow.g * 0.4; gloss = 0.0;
                } else {
                    float grain = cloud(at.xz * 0.55) - 0.5, fine = noise(at.xz * 9.0) - 0.5;
                    base *= 1.0 + grain * 0.34 + fine * 0.07;
                    base = mix(base, base * vec3(0.80, 0.86, 1.0), smoothstep(0.08, 0.20, grain) * 0.5);
                }
            }
            float d = dot(n, uKey);
            float band = (smoothstep(-0.05, 0.03, d) * 0.38 + smoothstep(0.38, 0.48, d) * 0.62) * lit;
            vec3 light = mix(uBounce, uSky, n.y * 0.5 + 0.5) * open * open + uKeyColor * band * mix(0.55, 1.0, open);
            vec3 c = base * light;
            vec3 h = normalize(uKey + v), r = reflect(-v, n);
            c += (uKeyColor * smoothstep(0.30, 0.55, pow(max(dot(n, h), 0.0), mix(10.0, 46.0, gloss))) * lit * 0.30
                + mix(base, vec3(1), 0.25) * uSky * smoothstep(0.05, 0.7, r.y) * 0.55) * gloss * open;
            float rim = pow(1.0 - max(dot(n, v), 0.0), 2.2);
            c += uRim * smoothstep(0.34, 0.62, rim) * (0.35 + 0.65 * max(n.y, 0.0)) * (base * 0.8 + 0.10) * open * (1.0 - ground);
            c = mix(c, base * 1.15 + 0.22 * glow, glow);
            float far = ground * smoothstep(0.62, 1.25, length((at.xz - uArea.xy) / (uArea.z * vec2(0.62, 1.0))));
            c = mix(c, uHaze, far * (kind > 1.5 ? 0.2 : 0.6));
            color = vec4(pow(c, vec3(1.0 / 2.2)), ground);
        }
        """);

    private const string Larger = Head + Corner + """
        uniform float uWidth, uLift; uniform vec3 uSight; uniform mat4 uStill; out vec4 behind;
        vec4 above(vec3 p) { return uStill * vec4(p - uSight * uLift, 1); }
        vec3 larger(vec3 sight) {
            mat4 m = bone(); vec4 p = m * vec4(vertexPosition, 1); vec3 way = mat3(m) * vertexTangent.xyz;
            way -= sight * dot(way, sight);
            return p.xyz + way * inversesqrt(max(dot(way, way), 1e-8)) * uWidth * (uView * p).w;
        }

        """;

    /// <summary>
    /// The outline of a solid: its inner side, drawn a little larger, equally wide at any distance, in a dark shade of the solid's own colour. It lies a few widths farther from the eye, or lines of hidden parts would pierce thin ones as specks.
    /// </summary>
    public static readonly Program Outline = new(Larger + """
        uniform vec4 uColor; uniform float uGrey, uFlash, uSoft; out vec3 ink;
        void main() {
            vec3 p = larger(vec3(0)), c = mix(vertexColor.rgb, vec3(dot(vertexColor.rgb, vec3(0.3, 0.59, 0.11))), uGrey) * uColor.rgb;
            ink = mix(vec3(0.05, 0.06, 0.12), c * c * uSoft, 0.75) * (1.0 + min(uFlash, 0.0) * 0.5);
            behind = above(p); gl_Position = uView * vec4(p, 1);
            gl_Position = uView * vec4(p + normalize(p - uEye) * uWidth * gl_Position.w * 4.0, 1);
        }
        """, Head + Hide + """
        in vec3 ink; out vec4 color; uniform float uAlpha, uCover;
        void main() { hide(); color = vec4(ink, uCover) * uAlpha; }
        """);

    /// <summary>
    /// An outline that is drawn behind the solid, so that only the part around it is seen: a little thinner on the lit upper left than on the other side, and in a deep, dark tone of the part next to it. In gaps, such as between legs, where little of the sky is free, it is much thinner, or it would fill them. It grows across the line of sight, or it would be thinner where a side is seen at an angle.
    /// </summary>
    public static readonly Program Around = new(Larger + """
        uniform vec4 uColor; uniform float uAway, uGrey; uniform vec3 uShaded; out vec3 ink;
        void main() {
            vec4 at = bone() * vec4(vertexPosition, 1); vec3 p = larger(uSight) - at.xyz; float wide = length(p);
            p = at.xyz + p * (1.0 + 0.2 * dot(p, uShaded) / max(wide, 1e-6)) * mix(0.3, 1.0, smoothstep(0.2, 0.6, vertexColor.a));
            vec3 c = mix(vertexColor.rgb, vec3(dot(vertexColor.rgb, vec3(0.3, 0.59, 0.11))), uGrey);
            float most = max(max(c.r, max(c.g, c.b)), 0.01); vec3 pure = c / most;
            ink = uColor.rgb + pure * sqrt(pure) * (0.03 + 0.33 * most) * mix(vec3(1), vec3(0.3, 0.45, 0.9), min(pure.r, min(pure.g, pure.b)));
            behind = above(p); gl_Position = uView * vec4(p + normalize(p - uEye) * uAway, 1);
        }
        """, Head + Hide + """
        in vec3 ink; out vec4 color; uniform float uAlpha;
        void main() { hide(); color = vec4(ink, 1) * uAlpha; }
        """);

    /// <summary>
    /// For everything that moves: the same light, computed for each corner; only how it fades around a form, here without bands, for each pixel. Figures on a board are small: uStand makes them darker from the given height down to their feet, and their colours richer, so that their forms are seen. uRound tells how steeply light grows towards the sun, where it begins, and how bright it gets. A weak flash brightens mostly the edges, so that everybody is still known in it; a full one is nearly white.
    /// </summary>
    public static readonly Program Moving = new(Head + Corner + """
        uniform vec4 uColor, uShineColor; uniform vec3 uShine, uStand; uniform float uFlash, uGrey; uniform mat4 uStill; out vec3 dim, lit; out vec4 behind; out float d;
        void main() {
            mat4 m = bone(); vec4 p = m * vec4(vertexPosition, 1);
            vec3 n = normalize(mat3(m) * vertexNormal), v = normalize(uEye - p.xyz);
            vec3 base = mix(vertexColor.rgb, vec3(dot(vertexColor.rgb, vec3(0.3, 0.59, 0.11))), uGrey) * uColor.rgb;
            base = max(mix(vec3(dot(base, vec3(0.3, 0.59, 0.11))), base, uStand.z), 0.0);
            // A value below 0 darkens.
            base *= base * (1.0 + min(uFlash, 0.0));
            float open = vertexColor.a, gloss = vertexTexCoord.x, glow = vertexTexCoord.y, rim = 1.0 - max(dot(n, v), 0.0), sky = reflect(-v, n).y;
            if (uStand.y > 0.0) {
                // Heads and shoulders stand out from the ground.
                float top = smoothstep(-0.7, 0.3, p.y - uStand.x);
                base = max(mix(vec3(dot(base, vec3(0.3, 0.59, 0.11))), base, 1.0 + 0.08 * top), 0.0) * (1.0 + 0.1 * top);
                // Each part of a figure has a light top, its own colour in the middle and a dark underside, wherever it turns. So it is lit from between the sun and the player. White parts are fully lit only at the top.
                float white = min(base.r, min(base.g, base.b));
                d = dot(n, uKey + v) * 0.5 - 0.25 * white * white - 0.65 * (1.0 - open * clamp(1.0 - (uStand.x - p.y) * uStand.y, 0.0, 1.0));
                float metal = smoothstep(0.24, 0.32, gloss), most = max(max(base.r, max(base.g, base.b)), 0.001);
                // Shade is richer than light, and cool.
                dim = base * mix(vec3(1), base / most, 0.75) * (uSky * 0.45 + uBounce * 0.4) + uSky * 0.02;
                // The ground throws a soft light on legs and boots, from below left.
                dim += (base * 0.5 + 0.05) * uKeyColor * max(dot(n, vec3(-v.z, -0.4, v.x) * 0.6 + v * 0.5), 0.0) * (1.0 - top) * 0.6;
                // Steel is dark where it mirrors the ground and light where it mirrors the sky, most of all at its upper edges.
                float mirror = smoothstep(-0.6, 1.1, sky + (p.y - uStand.x) * 0.3);
                dim *= 1.0 - metal * 0.4 * (1.0 - mirror);
                // Strong light fades out below the brightest that the picture can show, and white well below it, or it would have no form.
                float full = 1.0 - 0.14 * white;
                lit = base * (uKeyColor * 1.2 + uSky * 0.6) * (1.0 - metal * (0.6 - 0.45 * mirror)) / full;
                lit *= full * inversesqrt(sqrt(1.0 + lit * lit * lit * lit));
                lit += (0.12 * smoothstep(0.7, 1.0, n.y) + metal * smoothstep(0.6, 1.0, sky) * 0.3) * open;
                lit = max(lit - dim, 0.0) * (1.0 - glow);
            } else {
                d = dot(n, uKey);
                dim = base * mix(uBounce * 0.8, uSky, n.y * 0.5 + 0.5) * open * open + mix(base, vec3(1), 0.25) * uSky * smoothstep(0.05, 0.7, sky) * 0.55 * gloss * open
                    + uKeyColor * smoothstep(0.30, 0.55, pow(max(dot(n, normalize(uKey + v)), 0.0), mix(10.0, 46.0, gloss))) * 0.30 * gloss * open
                    + uRim * smoothstep(0.375, 0.648, rim * rim) * (0.35 + 0.65 * max(n.y, 0.0)) * (base * 0.8 + 0.10) * open;
                lit = base * uKeyColor * mix(0.55, 1.0, open) * (1.0 - glow);
            }
            dim = mix(mix(dim, base * 1.15 + 0.22 * glow, glow), vec3(1), max(uFlash, 0.0) * (0.12 + 0.48 * smoothstep(0.3, 0.9, rim) + 0.26 * uFlash * uFlash));
            if (uShineColor.a > 0.5) {
                float shine = clamp(uShine.x + uShine.y * pow(rim, uShine.z), 0.0, 1.0);
                dim = mix(dim, uShineColor.rgb * uShineColor.rgb, shine); lit *= 1.0 - shine;
            }
            behind = uStill * p; gl_Position = uView * p;
        }
        """, Head + Hide + """
        in vec3 dim, lit; in float d; out vec4 color; uniform float uAlpha; uniform vec4 uRound;
        void main() { hide(); float round = clamp(d * uRound.x + uRound.y, 0.0, 1.0); color = vec4(sqrt(dim + lit * round * (uRound.z + uRound.w * round)), 1) * uAlpha; }
        """);

    /// <summary>Draws distances: 0 at the nearest that the camera sees, 1 at the farthest.</summary>
    public static readonly Program Distance = new(Head + Corner + """
        void main() { gl_Position = uView * (bone() * vec4(vertexPosition, 1)); }
        """, "#version 330\nout vec4 color; void main() { color = vec4(vec3(gl_FragCoord.z), 1); }");

    /// <summary>
    /// Draws shadows as seen from above: red where the light is kept off the ground, green where something stands close to it. They are shorter than the light would make them: those of heads and shoulders would lie as stains on other tiles. Who stands on a raised tile casts his shadow there, where the camera sees it.
    /// </summary>
    public static readonly Program Shade = new(Head + Corner + """
        uniform vec3 uArea, uFloor; uniform float uContact, uThrow; out float high;
        void main() {
            vec3 p = (bone() * vec4(vertexPosition, 1)).xyz; high = p.y;
            vec2 ground = uContact > 0.5 ? p.xz : p.xz + uFloor.xz - uKey.xz / uKey.y * max(p.y - uFloor.y, 0.0) * uThrow;
            gl_Position = vec4((ground - uArea.xy) / uArea.z, 0, 1);
        }
        """, """
        #version 330
        in float high; out vec4 color; uniform float uContact;
        void main() { color = uContact > 0.5 ? vec4(0, clamp(1.15 - high * 0.75, 0.0, 1.0), 0, 1) : vec4(1, 0, 0, 1); }
        """);

    /// <summary>Draws a soft round spot.</summary>
    public static readonly Program Spot = new("""
        #version 330
        in vec4 vertexPosition, vertexColor; in vec2 vertexTexCoord; out vec4 tint; out vec2 fade;
        void main() { tint = vertexColor; fade = vertexTexCoord; gl_Position = vertexPosition; }
        """, """
        #version 330
        in vec4 tint; in vec2 fade; out vec4 color;
        void main() { float f = max(0.0, 1.0 - length(fade)); color = vec4(tint.rgb, tint.a * f * f * (3.0 - 2.0 * f)); }
        """);

    private const string FlatPixel = Head + Hide + """
        in vec4 tint; in vec2 fade; out vec4 color; uniform vec4 uColor, uWindow; uniform float uAlpha, uTextured; uniform sampler2D texture0;
        void main() {
            hide();
            vec4 c = tint * uColor; c.a *= uAlpha;
            if (uTextured > 0.5) c *= texture(texture0, fade * uWindow.xy + uWindow.zw);
            else { float r = length(fade), f = max(0.0, 1.0 - r); c.a *= r > 0.0 ? f * f * (3.0 - 2.0 * f) : 1.0; }
            color = c;
        }
        """;

    /// <summary>Draws a flat colour without light, from a texture or fading towards the edges of its texture coordinates.</summary>
    public static readonly Program Flat = new(Head + Corner + """
        uniform mat4 uStill; out vec4 tint, behind; out vec2 fade;
        void main() { vec4 p = bone() * vec4(vertexPosition, 1); tint = vertexColor; fade = vertexTexCoord.xy; behind = uStill * p; gl_Position = uView * p; }
        """, FlatPixel);

    /// <summary>The same for quads whose corners are already placed in the world.</summary>
    public static readonly Program Quads = new(Head + """
        in vec4 vertexPosition, vertexColor; in vec2 vertexTexCoord; uniform mat4 uStill; out vec4 tint, behind; out vec2 fade;
        void main() { tint = vertexColor; fade = vertexTexCoord; behind = uStill * vertexPosition; gl_Position = uView * vertexPosition; }
        """, FlatPixel);

    private const string Screen = "#version 330\nin vec2 fragTexCoord; in vec4 fragColor; out vec4 color; uniform sampler2D texture0;\n";

    /// <summary>Blurs in one direction; red may be blurred over another distance than green and blue.</summary>
    public static readonly Program Blur = new(null, Screen + """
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

    /// <summary>Blurs edges by about two pixels.</summary>
    public static readonly Program Soften = new(null, Screen + """
        uniform vec2 uStep;
        void main() {
            vec2 a = uStep * vec2(1, 0.4), b = uStep * vec2(-0.4, 1);
            color = (texture(texture0, fragTexCoord + a) + texture(texture0, fragTexCoord - a) + texture(texture0, fragTexCoord + b) + texture(texture0, fragTexCoord - b)) / 4.0;
        }
        """);

    /// <summary>Keeps only what is nearly white, at a quarter of the size.</summary>
    public static readonly Program Bright = new(null, Screen + """
        uniform vec2 uStep;
        vec3 pick(vec2 by) { vec3 c = texture(texture0, fragTexCoord + uStep * by).rgb; return c * smoothstep(0.86, 1.0, max(c.r, max(c.g, c.b)) * 0.6 + min(c.r, min(c.g, c.b)) * 0.4); }
        void main() { color = vec4((pick(vec2(-1, -1)) + pick(vec2(1, -1)) + pick(vec2(-1, 1)) + pick(vec2(1, 1))) / 4.0, 1); }
        """);

    /// <summary>Blurs with seven samples, which are enough at this size.</summary>
    public static readonly Program Spread = new(null, Screen + """
        uniform vec2 uStep;
        void main() {
            vec3 c = texture(texture0, fragTexCoord).rgb * 0.28;
            c += (texture(texture0, fragTexCoord + uStep * 1.4).rgb + texture(texture0, fragTexCoord - uStep * 1.4).rgb) * 0.21;
            c += (texture(texture0, fragTexCoord + uStep * 3.3).rgb + texture(texture0, fragTexCoord - uStep * 3.3).rgb) * 0.11;
            c += (texture(texture0, fragTexCoord + uStep * 5.3).rgb + texture(texture0, fragTexCoord - uStep * 5.3).rgb) * 0.04;
            color = vec4(c, 1);
        }
        """);

    /// <summary>
    /// Puts the picture together: the still layer, on whose ground moving things cast shadows, and the moving layer. Both are mapped over the ground, so that the still layer also serves a camera that has moved a little. Where the layer ends it is mirrored until it is drawn again.
    /// </summary>
    public static readonly Program[] Compose = ComposeOf("texture(uMoving, fragTexCoord)", "");

    /// <summary>
    /// The same for places where figures stand. Their fine edges are smoother with a wider mix of the layer's points, which is too slow for the whole picture. The mix is then drawn towards the nearer of its darkest and lightest points, so that lines and faces stay sharp. Each part that lies before another has a thin shade to its lower right, found for each of the pixel's points, so that it has no steps.
    /// </summary>
    public static readonly Program[] ComposeFigures = ComposeOf("figure()", """
        uniform sampler2D uDepth; uniform vec2 uNear; uniform float uDeep;
        vec4 point(vec2 by) { return texture(uMoving, fragTexCoord + uNear * by); }
        float deep(vec2 by) { return texture(uDepth, fragTexCoord + uNear * by).r; }
        // Sides that only turn away get no shade. The outline lies farther back: it is dark enough, and its shade would be seen on light that flies before the figure.
        vec4 shade(vec4 before) { return smoothstep(0.2, 0.48, before) * step(before, vec4(1.4)); }
        vec4 figure() {
            vec4 a = point(vec2(0.85, 0.35)), b = point(vec2(-0.35, 0.85)), d = point(vec2(-0.85, -0.35)), e = point(vec2(0.35, -0.85));
            vec4 least = min(min(a, b), min(d, e)), most = max(max(a, b), max(d, e)), c = (a + b + d + e) / 4.0;
            c = clamp(c + 0.9 * (c - (least + most) / 2.0), least, most);
            vec4 own = vec4(deep(vec2(0.5, 0.5)), deep(vec2(0.5, -0.5)), deep(vec2(-0.5, -0.5)), deep(vec2(-0.5, 0.5)));
            float both = deep(vec2(-2.5, 2.5));
            vec4 close = vec4(deep(vec2(-1.5, 2.5)), deep(vec2(-1.5, 1.5)), deep(vec2(-2.5, 1.5)), both);
            vec4 far = vec4(deep(vec2(-2.5, 3.5)), both, deep(vec2(-3.5, 2.5)), deep(vec2(-3.5, 3.5)));
            vec4 dark = shade((own - close) / uDeep) * 0.12 + shade((own - far) / uDeep) * 0.05;
            return c * vec4(vec3(1.0 - dot(dark, vec4(1))), 1);
        }

        """);

    /// <summary>The second one is for a picture whose ground is darkened or lit as a whole.</summary>
    private static Program[] ComposeOf(string moving, string helpers) => [ComposeOf(moving, helpers, "c"), ComposeOf(moving, helpers, "c * (1.0 - texture(uDusk, fragTexCoord).a) + texture(uDusk, fragTexCoord).rgb")];

    private static Program ComposeOf(string moving, string helpers, string ground) => new(null, Screen + "uniform sampler2D uMoving, uDusk;\n" + helpers + "vec4 layer() { return " + moving + "; }\nvec3 under(vec3 c) { return " + ground + "; }\n" + """
        uniform sampler2D uShade; uniform vec3 uStillX, uStillY, uStill0, uGroundX, uGroundY, uGround0; uniform float uEffects;
        void main() {
            vec3 s = uStillX * fragTexCoord.x + uStillY * fragTexCoord.y + uStill0, g = uGroundX * fragTexCoord.x + uGroundY * fragTexCoord.y + uGround0;
            vec4 still = texture(texture0, 1.0 - abs(1.0 - abs(s.xy / s.z))), moving = layer();
            vec2 spot = abs(g.xy / g.z - 0.5), shade = texture(uShade, g.xy / g.z).rg * still.a * step(max(spot.x, spot.y), 0.497);
            vec3 c = under(still.rgb * (1.0 - vec3(0.58, 0.52, 0.40) * shade.r) * (1.0 - 0.62 * shade.g)) * (1.0 - moving.a) + moving.rgb;
            c = min(mix(vec3(dot(c, vec3(0.3, 0.59, 0.11))), c, 1.0 + 0.08 * uEffects), vec3(1));    // more than white would turn into its opposite
            c = mix(c, c * c * (3.0 - 2.0 * c), 0.25 * uEffects);
            vec2 q = fragTexCoord - 0.5; float edge = smoothstep(0.42, 0.80, length(q * vec2(1.0, 0.95)));
            color = vec4(mix(c, c * vec3(0.70, 0.66, 0.72), edge * 0.6 * uEffects), 1);
        }
        """);

    /// <summary>Finishes a scene without surroundings: adds contrast and keeps its alpha.</summary>
    public static readonly Program CutOut = new(null, Screen + """
        void main() { vec4 c = texture(texture0, fragTexCoord); c.rgb = mix(vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), c.rgb, 1.12); color = vec4(mix(c.rgb, c.rgb * c.rgb * (3.0 - 2.0 * c.rgb), 0.45), c.a); }
        """);
}
