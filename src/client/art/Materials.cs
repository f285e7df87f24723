using Engine;

namespace Art;

/// <summary>The materials that all models share. An object that needs other values copies its material.</summary>
public static class Materials
{
    /// <summary>For units: three bands of light, a rim, and an outline as wide as "_Multiple" says.</summary>
    public static readonly Material Unit = Make("Kaln/Unit", 2000,
        ("_Color", Color.White), ("_Alpha", 1f), ("_Lumins", 0f), ("_Overbright", 0f), ("_Multiple", 1f), ("_Write_Z", 1f), ("_StencilOp", 0f),
        ("_Use_Fresnel", 0), ("_FresnelInvert", 0), ("_FresnelBias", 0f), ("_FresnelPower", 1f), ("_FresnelScale", 0f), ("_FresnelColor", Color.White));

    private static readonly Material[] _spirits = [.. Enum.GetValues<Element>().Select(static element =>
    {
        // Spirits are drawn after living units, which are seen through them.
        Material spirit = new(Unit.Shader) { Name = $"Spirit of {element}", Queue = 2400 };
        var c = Palette.Of(element);
        spirit.Set(Shader.Id("_Color"), new Color(0.1f + c.R * 1.7f, 0.1f + c.G * 1.7f, 0.1f + c.B * 1.7f));
        spirit.Set(Shader.Id("_Lumins"), 1f);
        spirit.Set(Shader.Id("_Alpha"), SpiritAlpha);
        spirit.Set(Shader.Id("_Multiple"), 0.8f);
        return spirit;
    })];

    /// <summary>For a unit that fights on after its death. It keeps its colours.</summary>
    public static readonly Material Ghost = new(Unit.Shader) { Name = "Ghost", Queue = 2400 };

    /// <summary>The share of the background that a figure with one of these transparent materials hides.</summary>
    private const float SpiritAlpha = 0.7f, GhostAlpha = 0.62f;

    /// <summary>Returns the material of a figure of light, which has one colour all over.</summary>
    public static Material Spirit(Element element) => _spirits[(int)element];

    /// <summary>Returns the material that shows pictures of the interface in shades of one colour.</summary>
    public static Material GreyIn(Color tint)
    {
        Material grey = new(Grey.Shader) { Name = "Tinted grey" };
        grey.Set(Shader.Id("_Color"), tint);
        return grey;
    }

    /// <summary>For the ground, which takes shadows.</summary>
    public static readonly Material Ground = Make("Kaln/Ground", 2000, ("_Color", Color.White));

    /// <summary>For objects on the ground, with a thin outline.</summary>
    public static readonly Material Scenery = Make("Kaln/Scenery", 2000, ("_Color", Color.White), ("_Alpha", 1f), ("_Multiple", 0.45f));

    /// <summary>For objects around the board, whose thinner outline lets them step back.</summary>
    public static readonly Material Surroundings = Make("Kaln/Scenery", 2000, ("_Color", Color.White), ("_Alpha", 1f), ("_Multiple", 0.25f));

    public static readonly Material Water = Make("Kaln/Water", 2100, ("_Color", Color.White));

    /// <summary>For flat marks on tiles. Their texture coordinates fade them: 0 in the middle of a soft edge, 1 at its end.</summary>
    public static readonly Material Mark = Make("Kaln/Mark", 3000, ("_Color", Color.White), ("_Alpha", 1f));

    /// <summary>The same for marks that are seen through the ground in front of them.</summary>
    public static readonly Material MarkThroughGround = Make("Kaln/Through/Mark", 3000, ("_Color", Color.White), ("_Alpha", 1f), ("_Through", 1f));

    /// <summary>For paint that lies on the ground at any height and never changes. It is drawn before all marks.</summary>
    public static readonly Material Paint = Make("Kaln/Paint/Mark", 2200, ("_Color", Color.White), ("_Alpha", 1f));

    /// <summary>For light that adds to the picture behind it.</summary>
    public static readonly Material Glow = Make("Kaln/Glow", 3100, ("_Color", Color.White), ("_Alpha", 1f));

    /// <summary>For pictures of the interface without colour.</summary>
    public static readonly Material Grey = Make("Kaln/Grey", 3000, ("_Color", Color.White), ("_Lumins", 1f));

    /// <summary>For pictures of the interface over which a band of light runs.</summary>
    public static readonly Material Sheen = Make("Kaln/Sheen", 3000, ("_TimeSlider", 0f));

    /// <summary>For pictures of the interface that shine; "_AddMul" says how much.</summary>
    public static readonly Material Shine = Make("Kaln/Shine/Glow", 3100, ("_AddMul", 1f));

    /// <summary>For pictures of the interface that open from their middle; "_Center" is half of the visible width.</summary>
    public static readonly Material Opening = Make("Kaln/Opening", 3000, ("_Center", 0.5f));

    /// <summary>For a sign that is filled clockwise; the rest is a dim shade of it.</summary>
    public static readonly Material Fillup = Make("Kaln/Fillup", 3000, ("_FillupAmount", 0f));

    /// <summary>For pictures that shine in a colour for a moment.</summary>
    public static readonly Material Highlight = Make("Kaln/UI/Sheen_UI", 3000, ("_HighlightColor", Color.Clear));

    static Materials()
    {
        Sheen.Keyword("_SHADERTIME_GLOBAL", true);
        Ghost.Set(Shader.Id("_Color"), new Color(0.95f, 1.25f, 1.5f));
        Ghost.Set(Shader.Id("_Alpha"), GhostAlpha);
    }

    private static Material Make(string name, int queue, params (string, object)[] properties) => new(Shader.Define(name, queue, properties)) { Name = name[5..] };
}
