/*
 * Turns a short text recipe for a country into a small flag sprite with round corners and a dark
 * rim. Get looks in the album of the current world first and draws only when nothing is found
 * there. Draw has Read turn the recipe into a list of functions, one for each layer, and then asks
 * At for the colour of points in every pixel. At takes the topmost layer that covers the point. As
 * a recipe can hold another flag, Layer may call Read again.
 */
using System.Globalization;
using Engine;
using Engine.Views;

namespace Art;

/// <summary>
/// Draws flags of countries in a simple form. Each is a few layers from the ground up, with places and sizes in parts of the flag: "h:RWR" stripes from the top, "v:RWR" from the left, "cross:W,0.36,0.2" with its middle and width, "x:W,0.2" from corner to corner, "tri:B,0.4" on the left, "box:B,0,0,0.4,0.5", "disc", its upper half "dome", "moon", "star:Y,0.5,0.5,0.2", "hexa" with six points, "diamond", "sign:leaf,R,0.5,0.5,0.6" out of the theme, and "in:GB,0,0,0.5,0.5" another flag in a box.
/// </summary>
public static class FlagArt
{
    private const int Width = 120, Height = 80, SignSize = 64;
    /// <summary>
    /// The cast keeps this from being a whole-number division, which would give 1 and not 1.5. Rim
    /// and Round are in heights of the flag: 0.035 is 2.8 pixels and 0.12 is 9.6.
    /// </summary>
    private const float Long = (float)Width / Height, Rim = 0.035f, Round = 0.12f;

    /// <summary>
    /// Recipes name colours by these letters. A letter that is missing here throws when the flag is
    /// first drawn, not when the class loads.
    /// </summary>
    private static readonly Dictionary<char, int> _colors = new()
    {
        ['K'] = 0x23232B, ['W'] = 0xF7F7F2, ['R'] = 0xD62A36, ['M'] = 0x8B1D3A, ['B'] = 0x2453B3, ['N'] = 0x1A2C6E, ['L'] = 0x5DB4E6, ['G'] = 0x1C9150, ['D'] = 0x0B6A45, ['Y'] = 0xFFCC24, ['O'] = 0xF58A2C,
    };

    /// <summary>
    /// Keys must be upper case, as Get looks them up that way. The first layer has to fill the
    /// whole flag, and later ones cover earlier ones. Exactly one space stands between layers,
    /// since an empty piece has no colon and would throw in Layer.
    /// </summary>
    private static readonly Dictionary<string, string> _flags = new()
    {
        [""] = "v:N disc:L,0.5,0.5,0.34 sign:map,W,0.5,0.5,0.44",
        // Europe
        ["AT"] = "h:RWR", ["BE"] = "v:KYR", ["BG"] = "h:WGR", ["CH"] = "v:R box:W,0.43,0.2,0.14,0.6 box:W,0.3,0.395,0.4,0.21", ["CZ"] = "h:WR tri:B,0.5", ["DE"] = "h:KRY", ["DK"] = "v:R cross:W,0.36,0.15",
        ["EE"] = "h:LKW",
        ["ES"] = "h:RYYR", ["FI"] = "v:W cross:B,0.36,0.26", ["FR"] = "v:BWR", ["GB"] = "v:N x:W,0.24 x:R,0.09 cross:W,0.5,0.36 cross:R,0.5,0.2",
        ["GR"] = "h:BWBWBWBWB box:B,0,0,0.37,0.556 box:W,0.148,0,0.074,0.556 box:W,0,0.222,0.37,0.111",
        ["HR"] = "h:RWB box:R,0.42,0.28,0.16,0.4 box:W,0.42,0.28,0.08,0.13 box:W,0.5,0.41,0.08,0.13 box:W,0.42,0.54,0.08,0.14", ["HU"] = "h:RWG", ["IE"] = "v:GWO", ["IS"] = "v:B cross:W,0.36,0.26 cross:R,0.36,0.12",
        ["IT"] = "v:GWR", ["LT"] = "h:YGR", ["LU"] = "h:RWL", ["LV"] = "h:MMWMM",
        ["NL"] = "h:RWB", ["NO"] = "v:R cross:W,0.36,0.26 cross:N,0.36,0.13", ["PL"] = "h:WR", ["PT"] = "v:GGRRR disc:Y,0.4,0.5,0.22 disc:R,0.4,0.5,0.12", ["RO"] = "v:BYR",
        ["RS"] = "h:RBW sign:shield,W,0.36,0.46,0.5 sign:shield,R,0.36,0.46,0.4", ["RU"] = "h:WBR",
        ["SE"] = "v:B cross:Y,0.36,0.18", ["SI"] = "h:WBR sign:shield,B,0.28,0.34,0.4", ["SK"] = "h:WBR sign:shield,W,0.34,0.5,0.62 sign:shield,R,0.34,0.5,0.52", ["TR"] = "v:R moon:W,0.38,0.5,0.25 star:W,0.58,0.5,0.13",
        ["UA"] = "h:BY",
        // America
        ["AR"] = "h:LWL disc:Y,0.5,0.5,0.12", ["BO"] = "h:RYG", ["BR"] = "v:G diamond:Y,0.5,0.5,0.42 disc:N,0.5,0.5,0.21", ["CA"] = "v:RWWR sign:leaf,R,0.5,0.5,0.6",
        ["CL"] = "h:WR box:B,0,0,0.333,0.5 star:W,0.167,0.25,0.15", ["CO"] = "h:YYBR", ["CR"] = "h:BWRRWB",
        ["CU"] = "h:BWBWB tri:R,0.56 star:W,0.18,0.5,0.16", ["EC"] = "h:YYBR sign:shield,M,0.5,0.45,0.46", ["MX"] = "v:GWR disc:O,0.5,0.5,0.13",
        ["PA"] = "v:W box:R,0.5,0,0.5,0.5 box:B,0,0.5,0.5,0.5 star:B,0.25,0.25,0.15 star:R,0.75,0.75,0.15", ["PE"] = "v:RWR",
        ["PY"] = "h:RWB disc:G,0.5,0.5,0.11",
        ["US"] = "h:RWRWRWRWRWRWR box:N,0,0,0.42,0.54 star:W,0.08,0.14,0.08 star:W,0.21,0.14,0.08 star:W,0.34,0.14,0.08 star:W,0.145,0.27,0.08 star:W,0.275,0.27,0.08 star:W,0.08,0.4,0.08 star:W,0.21,0.4,0.08 star:W,0.34,0.4,0.08",
        ["UY"] = "h:WBWBWBWBW box:W,0,0,0.37,0.556 disc:Y,0.185,0.278,0.16", ["VE"] = "h:YBR star:W,0.34,0.5,0.07 star:W,0.445,0.44,0.07 star:W,0.555,0.44,0.07 star:W,0.66,0.5,0.07",
        // Asia
        ["AE"] = "h:GWK box:R,0,0,0.26,1", ["AM"] = "h:RBO", ["AZ"] = "h:LRG moon:W,0.47,0.5,0.13 star:W,0.57,0.5,0.08", ["BD"] = "v:D disc:R,0.45,0.5,0.3",
        ["CN"] = "v:R star:Y,0.18,0.28,0.2 star:Y,0.35,0.12,0.07 star:Y,0.42,0.24,0.07 star:Y,0.42,0.4,0.07 star:Y,0.35,0.52,0.07",
        ["GE"] = "v:W cross:R,0.5,0.2", ["ID"] = "h:RW", ["IL"] = "v:W box:B,0,0.1,1,0.14 box:B,0,0.76,1,0.14 hexa:B,0.5,0.5,0.19", ["IN"] = "h:OWG disc:B,0.5,0.5,0.13 disc:W,0.5,0.5,0.09 disc:B,0.5,0.5,0.03",
        ["JP"] = "v:W disc:R,0.5,0.5,0.3",
        ["KR"] = "v:W disc:B,0.5,0.5,0.25 dome:R,0.5,0.5,0.25 box:K,0.13,0.16,0.13,0.13 box:K,0.74,0.71,0.13,0.13 box:K,0.74,0.16,0.13,0.13 box:K,0.13,0.71,0.13,0.13", ["KZ"] = "v:L disc:Y,0.5,0.45,0.2",
        ["LB"] = "h:RWWR sign:tree,G,0.5,0.5,0.5",
        ["MY"] = "h:RWRWRWRWRWRWRW box:N,0,0,0.5,0.57 moon:Y,0.2,0.285,0.2 star:Y,0.34,0.285,0.13", ["PH"] = "h:BR tri:W,0.58 disc:Y,0.18,0.5,0.12", ["PK"] = "v:WDDD moon:W,0.6,0.5,0.25 star:W,0.72,0.38,0.1",
        ["QA"] = "v:WMM", ["SA"] = "v:D sign:script,W,0.5,0.38,0.4 box:W,0.26,0.72,0.48,0.05",
        ["SG"] = "h:RW moon:W,0.17,0.25,0.17 star:W,0.3,0.25,0.1", ["TH"] = "h:RWBBWR", ["VN"] = "v:R star:Y,0.5,0.52,0.32",
        // Africa
        ["CI"] = "v:OWG", ["CM"] = "v:GRY star:Y,0.5,0.5,0.15", ["DZ"] = "v:GW moon:R,0.48,0.5,0.25 star:R,0.57,0.5,0.12", ["EG"] = "h:RWK disc:Y,0.5,0.5,0.1", ["ET"] = "h:GYR disc:B,0.5,0.5,0.25 star:Y,0.5,0.5,0.2",
        ["GH"] = "h:RYG star:K,0.5,0.5,0.17",
        ["KE"] = "h:KKKWRRRRWGGG sign:shield,M,0.5,0.5,0.66", ["MA"] = "v:R star:D,0.5,0.52,0.26", ["ML"] = "v:GYR", ["NG"] = "v:GWG", ["SN"] = "v:GYR star:G,0.5,0.5,0.15",
        ["TN"] = "v:R disc:W,0.5,0.5,0.28 moon:R,0.49,0.5,0.2 star:R,0.54,0.5,0.11",
        ["ZA"] = "h:RRRWGGWBBB tri:G,0.62 tri:Y,0.46 tri:K,0.38",
        // Oceania
        ["AU"] = "v:N in:GB,0,0,0.5,0.5 star:W,0.25,0.76,0.14 star:W,0.75,0.2,0.09 star:W,0.63,0.45,0.09 star:W,0.87,0.4,0.09 star:W,0.75,0.8,0.09",
        ["FJ"] = "v:L in:GB,0,0,0.5,0.5 sign:shield,W,0.75,0.52,0.6 sign:shield,R,0.75,0.52,0.46",
        ["NZ"] = "v:N in:GB,0,0,0.5,0.5 star:R,0.75,0.2,0.1 star:R,0.64,0.45,0.1 star:R,0.86,0.42,0.1 star:R,0.75,0.8,0.1",
        ["WS"] = "v:R box:N,0,0,0.5,0.5 star:W,0.25,0.1,0.07 star:W,0.17,0.22,0.07 star:W,0.33,0.2,0.07 star:W,0.25,0.38,0.07",
    };

    /// <summary>Returns the flag of a country; null if there is no drawing of it.</summary>
    public static Sprite? Get(string country)
    {
        country = country.ToUpperInvariant();
        var album = Album<string>.Of(World.Current);
        // A country without a recipe gives null and leaves nothing in the album. Find and Add must
        // use the same key, or the flag would be drawn anew at each call.
        return album.Find("flag " + country) ?? (_flags.TryGetValue(country, out var recipe) ? album.Add("flag " + country, Draw(country, recipe)) : null);
    }

    private static Sprite Draw(string name, string recipe)
    {
        var layers = Read(recipe);
        var pixels = new Color[Width * Height];
        for (var y = 0; y < Height; y++)
            for (var x = 0; x < Width; x++)
            {
                // The mean of four points in each pixel smooths the edges.
                var (sum, covered) = (default(Vector3), 0f);
                for (var i = 0; i < 4; i++)
                {
                    // Row 0 of the pixels is the foot of the flag, while recipes count from the
                    // top, so y is turned over: the first point has a Y of about 0.997.
                    Vector2 p = new((x + 0.25f + i % 2 * 0.5f) / Width, 1 - (y + 0.25f + i / 2 * 0.5f) / Height);
                    // Measures, in heights of the flag, how far the point lies beyond the centre
                    // of the nearest round corner. At the middle of the left edge X is 0.5 * 1.5 -
                    // 0.75 + 0.12 = 0.12, so the next line gives an inside of 0, just on the edge.
                    var corner = new Vector2(MathF.Abs(p.X - 0.5f) * Long - Long / 2 + Round, MathF.Abs(p.Y - 0.5f) - 0.5f + Round);
                    var inside = Round - new Vector2(MathF.Max(corner.X, 0), MathF.Max(corner.Y, 0)).Length();
                    if (inside < 0) continue;
                    var color = inside < Rim ? Palette.Ink : At(layers, p);
                    (sum, covered) = (sum + new Vector3(color.R, color.G, color.B), covered + 1);
                }
                // The colour is the mean of the covered points only, and the share of covered
                // points goes into alpha, so edges fade without turning dark. With no point
                // covered the division would be 0 / 0.
                pixels[y * Width + x] = covered == 0 ? default : new(sum.X / covered, sum.Y / covered, sum.Z / covered, covered / 4);
            }
        var texture = new Texture(Width, Height) { Name = name };
        texture.Write(pixels);
        return new Sprite(texture, new Rect(0, 0, Width, Height), default) { Name = name };
    }

    private static Color At(List<Func<Vector2, Color?>> layers, Vector2 p)
    {
        // Searches from the top layer down and stops before layer 0, which is the ground and is
        // asked last.
        for (var i = layers.Count - 1; i > 0; i--)
            if (layers[i](p) is { } color) return color;
        return layers[0](p) ?? default;
    }

    private static List<Func<Vector2, Color?>> Read(string recipe) => [.. recipe.Split(' ').Select(Layer)];

    /// <summary>Returns the colour of a layer at a point, or null where the layer does not reach. Points run from the upper left corner to 1 on both sides.</summary>
    private static Func<Vector2, Color?> Layer(string layer)
    {
        var (kind, values) = (layer[..layer.IndexOf(':')], layer[(layer.IndexOf(':') + 1)..].Split(','));
        // Recipes write a decimal point, which the player's own culture might read differently.
        float Value(int i) => float.Parse(values[i], CultureInfo.InvariantCulture);
        if (kind is "h" or "v")
        {
            var stripes = values[0].Select(Of).ToArray();
            // A repeated letter makes a wider stripe: in "h:RYYR" a Y of 0.6 gives 2.4, so index
            // 2, and yellow fills the middle half. The clamp keeps a point at exactly 1 in the
            // last stripe.
            return p => stripes[Math.Clamp((int)((kind == "h" ? p.Y : p.X) * stripes.Length), 0, stripes.Length - 1)];
        }
        if (kind == "in")
        {
            // The inner recipe is read once, here, and not for each point. A flag must not contain
            // itself, even by way of another, or this would never end.
            var (inner, x, y, width, height) = (Read(_flags[values[0]]), Value(1), Value(2), Value(3), Value(4));
            // Stretches the box to a whole flag of its own: with "in:GB,0,0,0.5,0.5" the point
            // 0.25,0.25 becomes 0.5,0.5, the middle of the red cross.
            return p => p.X >= x && p.Y >= y && p.X < x + width && p.Y < y + height ? At(inner, new((p.X - x) / width, (p.Y - y) / height)) : null;
        }
        if (kind == "sign")
        {
            var (cover, ink, middle, size) = (Theme.Cover(values[0], SignSize), Of(values[1][0]), new Vector2(Value(2), Value(3)), Value(4));
            return p =>
            {
                // Size is in heights of the flag, so X is scaled by Long to keep the sign from
                // being stretched. Y is turned over because the rows of the sign are counted from
                // its foot.
                var (x, y) = ((int)(((p.X - middle.X) * Long / size + 0.5f) * SignSize), (int)((0.5f - (p.Y - middle.Y) / size) * SignSize));
                return x >= 0 && y >= 0 && x < SignSize && y < SignSize && cover[y * SignSize + x] > 0.5f ? ink : null;
            };
        }
        // What a to d mean depends on the kind: a cross has its middle and width, a box its corner
        // and size, round shapes and stars their centre and radius. Only the first number is
        // required, as "tri" and "x" have no more.
        var (color, a, b, c) = (Of(values[0][0]), Value(1), values.Length > 2 ? Value(2) : 0, values.Length > 3 ? Value(3) : 0);
        var d = values.Length > 4 ? Value(4) : 0;
        // Widths of "cross" and "x" are in heights of the flag; 0.83 is about 1.5 / sqrt(1 + 1.5 *
        // 1.5), which gives the distance straight across a diagonal. "diamond" is not scaled, so
        // it is as long in shape as the flag. "moon" cuts a disc of 0.8 of its radius out of the
        // right side, which leaves 0.46 of the radius at its thickest. The last case takes "star"
        // and any other kind.
        return kind switch
        {
            "box" => p => p.X >= a && p.Y >= b && p.X < a + c && p.Y < b + d ? color : null,
            "cross" => p => MathF.Abs(p.X - a) * Long < b / 2 || MathF.Abs(p.Y - 0.5f) < b / 2 ? color : null,
            "x" => p => MathF.Min(MathF.Abs(p.X - p.Y), MathF.Abs(1 - p.X - p.Y)) * 0.83f < a / 2 ? color : null,
            "tri" => p => p.X < a * (1 - 2 * MathF.Abs(p.Y - 0.5f)) ? color : null,
            "diamond" => p => MathF.Abs(p.X - a) + MathF.Abs(p.Y - b) < c ? color : null,
            "disc" => p => From(p).Length() < c ? color : null,
            "dome" => p => From(p) is var q && q.Length() < c && q.Y < 0 ? color : null,
            "moon" => p => From(p) is var q && q.Length() < c && (q - new Vector2(0.26f * c, 0)).Length() > 0.8f * c ? color : null,
            "hexa" => p => IsInStar(From(p) / c, 6, 0.577f) ? color : null,
            _ => p => IsInStar(From(p) / c, 5, 0.38f) ? color : null,
        };

        // Without Long, discs and stars would be 1.5 times as wide as they are high.
        Vector2 From(Vector2 p) => new((p.X - a) * Long, p.Y - b);
        static Color Of(char letter) => Color.Rgb(_colors[letter]);
    }

    /// <summary>
    /// Expects a point scaled so that the tips lie at distance 1; inner is the distance of the
    /// valleys between them.
    /// </summary>
    private static bool IsInStar(Vector2 p, int points, float inner)
    {
        var part = MathF.Tau / points;
        // The angle is folded into half a ray of the star, whose tip points up.
        var turn = MathF.Atan2(p.X, -p.Y);
        // With five points a ray takes 72 degrees, so an angle of 80 becomes 8, and none is above
        // 36.
        turn = MathF.Abs(turn - MathF.Round(turn / part) * part);
        var (x, y) = (p.Length() * MathF.Cos(turn), p.Length() * MathF.Sin(turn));
        var (valleyX, valleyY) = (inner * MathF.Cos(part / 2), inner * MathF.Sin(part / 2));
        // The edge runs from the tip at 1,0 to the valley. The result is above 0 on the side of
        // the centre, where it equals valleyY, and 0 on the edge itself.
        return (1 - x) * valleyY - (1 - valleyX) * y > 0;
    }
}
