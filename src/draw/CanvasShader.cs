/*
 * Picks and feeds the graphics card program for each batch that CanvasPainter draws. The painter
 * first drops materials that IsUsual finds without effect, and asks Picture for a texture where
 * the graphic has none. Use then selects the plain program for no material or the rich one
 * otherwise, fills its uniforms and leaves it enabled for the draw call that follows. Uniforms
 * keep their values between draws, so Use also writes the "off" value of each ability that a
 * material lacks.
 */
using Engine;
using Shader = Raylib_cs.Shader;

namespace Draw;

/// <summary>
/// The shader of graphics. It shows a texture in a colour; all further abilities are switched on by the properties that the material's shader declares. So new materials need no shader code.
/// </summary>
internal static class CanvasShader
{
    private static readonly int _color = Id("_Color"), _strength = Id("_AddMul"), _grey = Id("_Lumins"), _filled = Id("_FillupAmount"), _highlight = Id("_HighlightColor"), _sweep = Id("_TimeSlider"), _distortion = Id("_DistortionMult"), _main = Id("_MainTex"), _center = Id("_Center"),
        _frame = Id("_FrameTex");
    /// <summary>
    /// One entry for each of the four holes, numbered from 1 in the property names and from 0 in
    /// this array.
    /// </summary>
    private static readonly (int Place, int Round, int Turn)[] _holes = [.. Enumerable.Range(1, 4).Select(n => (Id($"_Location_0{n}"), Id($"_Roundness_0{n}"), Id($"_Rotation_0{n}")))];
    private static int Id(string name) => Engine.Shader.Id(name);

    /// <summary>
    /// CanvasPainter has already transformed the corners, so positions pass through unchanged. The
    /// value at runs from -1 to 1 across the page, the same space as uBox.
    /// </summary>
    private const string Vertex = """
        #version 330
        in vec4 vertexPosition; in vec2 vertexTexCoord; in vec2 vertexTexCoord2; in vec4 vertexColor; out vec2 uv, at; out vec4 tint;
        void main() { uv = vertexTexCoord; at = vertexPosition.xy / vertexPosition.w; tint = vertexColor; gl_Position = vertexPosition; }
        """;

    /// <summary>
    /// With uLayer at 1 the texture's colours already contain its alpha, so only the tint's alpha
    /// is still multiplied in. For a texture alpha and a tint alpha of 0.5 each, colours are scaled
    /// by 0.25 normally and by 0.5 for a layer; the alpha written is 0.25 both times.
    /// </summary>
    private static readonly Program _plain = new(Vertex, """
        #version 330
        in vec2 uv; in vec4 tint; out vec4 color; uniform sampler2D texture0; uniform float uLayer;
        void main() { vec4 c = texture(texture0, uv) * tint; color = vec4(c.rgb * mix(c.a, tint.a, uLayer), c.a); }
        """);

    /// <summary>
    /// Negative uFilled, uSweep, uDistortion and uCenter switch their effects off. The value p runs
    /// from 0 to 1 across the graphic's box: uFilled 0.25 keeps full colour from the top to the
    /// right, and uCenter 0.25 shows the middle half. The sweep's centre travels from -0.4 to 1.4,
    /// so the band is outside the graphic at both ends. In hole, z / w is half the height, and
    /// dividing that by the first shape value gives half the width; the result is 0 inside and 1
    /// outside, so the minimum cuts out every hole. Added light is scaled by solid, because a
    /// layer's colours are already multiplied by alpha.
    /// </summary>
    private static readonly Program _rich = new(Vertex, """
        #version 330
        in vec2 uv, at; in vec4 tint; out vec4 color; uniform sampler2D texture0;
        uniform vec4 uColor, uHighlight, uBox; uniform float uGrey, uFilled, uSweep, uHoles, uLayer, uAdds, uDistortion, uCenter; uniform vec2 uWorld;
        uniform vec4 uHole1, uHole2, uHole3, uHole4; uniform vec2 uShape1, uShape2, uShape3, uShape4;
        float hole(vec4 place, vec2 shape) {
            if (place.z <= 0.0) return 1.0;
            vec2 d = (at * 0.5 + 0.5 - place.xy) * uWorld; float s = sin(shape.y), c = cos(shape.y), high = place.z / place.w;
            vec2 half_size = vec2(high / max(shape.x, 0.01), high); float round = min(half_size.x, half_size.y) * 0.5;
            vec2 q = abs(vec2(d.x * c + d.y * s, d.y * c - d.x * s)) - half_size + round;
            return clamp((length(max(q, 0.0)) + min(max(q.x, q.y), 0.0) - round) * place.w, 0.0, 1.0);
        }
        void main() {
            vec2 seen = uv + vec2(sin(uv.y * 70.0 + uDistortion * 40.0) * 0.03 * max(uDistortion, 0.0), 0.0);
            vec4 c = texture(texture0, seen) * tint; c.a *= uColor.a;
            float shown = tint.a * uColor.a, solid = mix(1.0, c.a / max(shown, 0.001), uLayer);
            vec2 p = (at - uBox.xy) / (uBox.zw - uBox.xy);
            if (uFilled >= 0.0) {                                // clockwise from the top; the rest is a dim shade of itself
                float turn = fract(atan(p.x - 0.5, p.y - 0.5) / 6.2831853 + 1.0);
                if (turn > uFilled) c.rgb = vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))) * 0.45;
            }
            c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))) * 0.85, uGrey) * uColor.rgb;
            c.rgb += uHighlight.rgb * uHighlight.a * 0.7 * solid;
            if (uDistortion >= 0.0)                              // a picture that comes from far away: pale light in lines
                c.rgb = mix(vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), c.rgb, 0.25) * vec3(0.6, 1.05, 1.25) * (0.82 + 0.18 * sin(uv.y * 420.0));
            if (uSweep >= 0.0) {                                 // a slanting band of light
                vec2 side = (uBox.zw - uBox.xy) * uWorld; float tall = side.y / max(side.x, 0.001);     // equally steep and wide on long buttons and on tiles
                float band = 1.0 - abs(p.x + (p.y - 0.5) * min(0.35, tall * 0.7) - (uSweep * 1.8 - 0.4)) / clamp(tall * 0.4, 0.05, 0.16);
                c.rgb += smoothstep(0.0, 1.0, band) * 0.5 * solid * c.a;     // not on the shade around it
            }
            if (uCenter >= 0.0) c.a *= clamp((uCenter - abs(p.x - 0.5)) * 60.0, 0.0, 1.0);
            if (uHoles > 0.5) c.a *= min(min(hole(uHole1, uShape1), hole(uHole2, uShape2)), min(hole(uHole3, uShape3), hole(uHole4, uShape4)));
            color = vec4(c.rgb * mix(c.a, shown, uLayer), c.a * (1.0 - uAdds));
        }
        """);

    /// <summary>Whether the material shows a graphic in the same way as if there were no material.</summary>
    public static bool IsUsual(Engine.Material material) => material.Values.Count == 0 && material.Shader.Name == "UI/Default";

    /// <summary>
    /// Makes the shader ready for a material. Box holds the corners of the graphic in the cube that the screen shows, unit the size of a pixel in the world. The shaders multiply colours by their alpha; a texture that a camera has drawn is multiplied already.
    /// </summary>
    public static void Use(Engine.Material? material, Vector2 size, Vector4 box, float unit, bool layer)
    {
        // Both programs read uLayer, so it is set before the plain path returns.
        Shaders.Set(material is null ? _plain : _rich, "uLayer", layer ? 1f : 0f);
        if (material is null) { Rlgl.EnableShader(((Shader)_plain).Id); return; }
        Shader s = _rich;
        Shaders.Set(s, "uBox", box);
        // A glowing material adds its light to what lies below and covers nothing.
        Shaders.Set(s, "uAdds", material.Shader.Name.EndsWith("/Glow", StringComparison.Ordinal) ? 1f : 0f);
        // A missing strength counts as 1 and a missing colour as white, which leaves the picture's
        // own colours as they are.
        var strength = material.Has(_strength) ? material.Get<float>(_strength) : 1;
        Shaders.Set(s, "uColor", (Vector4)((material.Has(_color) ? material.Get<Engine.Color>(_color) : Engine.Color.White) * new Engine.Color(strength, strength, strength)));
        Shaders.Set(s, "uHighlight", (Vector4)(material.Has(_highlight) ? material.Get<Engine.Color>(_highlight) : default));
        Shaders.Set(s, "uGrey", material.Has(_grey) ? material.Get<float>(_grey) : 0);
        // Clamping keeps a declared property apart from the -1 that means off: a declared 0 or
        // less dims the whole graphic, while a missing property dims nothing.
        Shaders.Set(s, "uFilled", material.Has(_filled) ? Math.Clamp(material.Get<float>(_filled), 0, 1) : -1);
        // With the keyword, the band follows the clock and starts again whenever Clock.Now grows
        // by 2; a Now of 3 gives 0.5. Otherwise the material's own value counts, unclamped, so a
        // negative one hides the band.
        Shaders.Set(s, "uSweep", !material.Has(_sweep) ? -1 : material.Keywords.Contains("_SHADERTIME_GLOBAL") ? Clock.Now / 2 % 1 : material.Get<float>(_sweep));
        // A declared 0 still gives the pale, lined look; only the sideways wobble is gone at 0.
        Shaders.Set(s, "uDistortion", material.Has(_distortion) ? Math.Clamp(material.Get<float>(_distortion), 0, 1) : -1);
        Shaders.Set(s, "uCenter", material.Has(_center) ? material.Get<float>(_center) : -1);
        // The page's size in world units, by which the shader turns fractions of the page into
        // distances: 1920 pixels at a unit of 0.5 make 960.
        Shaders.Set(s, "uWorld", size * unit);
        // The first hole's place speaks for all four: a material that declares it is read for the
        // place, roundness and rotation of every hole. Without it the hole uniforms keep old
        // values, which uHoles at 0 makes the shader ignore.
        Shaders.Set(s, "uHoles", material.Has(_holes[0].Place) ? 1f : 0f);
        if (material.Has(_holes[0].Place))
            for (var i = 0; i < 4; i++)
            {
                Shaders.Set(s, $"uHole{i + 1}", material.Get<Vector4>(_holes[i].Place));
                // The rotation property is in degrees, while the shader's sine and cosine take
                // radians: 90 becomes about 1.571.
                Shaders.Set(s, $"uShape{i + 1}", new Vector2(material.Get<float>(_holes[i].Round), material.Get<float>(_holes[i].Turn) * MathF.PI / 180));
            }
        Rlgl.EnableShader(s.Id);
    }

    /// <summary>The texture that the material brings itself, in place of the graphic's.</summary>
    public static Engine.Texture? Picture(Engine.Material material) =>
        material.Has(_frame) ? material.Get<Engine.Texture>(_frame) : material.Has(_main) ? material.Get<Engine.Texture>(_main) : null;
}
