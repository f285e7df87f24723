namespace Draw;

/// <summary>One of the game's own shaders, made when it is first used in a window.</summary>
internal sealed class Program(string? vertex, string fragment)
{
    private Shader _shader;
    private int _window;

    public static implicit operator Shader(Program p)
    {
        if (p._window == CardMemory.Window) return p._shader;
        p._shader = Raylib.LoadShaderFromMemory(p._vertex, p._fragment);
        // When a shader does not compile, the library silently takes its own plain one.
        if (p._shader.Id == Rlgl.GetShaderIdDefault()) throw new WindowException("the window cannot draw: the graphics driver refuses its shaders");
        p._window = CardMemory.Window;
        return p._shader;
    }

    private readonly string? _vertex = vertex;
    private readonly string _fragment = fragment;
}

/// <summary>The shaders, and setting their values by name.</summary>
internal static class Shaders
{
    private static readonly Dictionary<(uint, string), int> _places = [];

    /// <summary>A new window knows none of the earlier window's shaders, so their places are looked up again.</summary>
    public static void OpenWindow() => _places.Clear();

    public static int Place(Shader shader, string name) =>
        _places.TryGetValue((shader.Id, name), out var at) ? at : _places[(shader.Id, name)] = Raylib.GetShaderLocation(shader, name);

    /// <summary>Sets which texture slot a sampler reads.</summary>
    public static void SetSlot(Shader shader, string name, int slot) => Raylib.SetShaderValue(shader, Place(shader, name), slot, ShaderUniformDataType.Int);
    public static void Set(Shader shader, string name, float value) => Raylib.SetShaderValue(shader, Place(shader, name), value, ShaderUniformDataType.Float);
    public static void Set(Shader shader, string name, Vector2 value) => Raylib.SetShaderValue(shader, Place(shader, name), value, ShaderUniformDataType.Vec2);
    public static void Set(Shader shader, string name, Vector3 value) => Raylib.SetShaderValue(shader, Place(shader, name), value, ShaderUniformDataType.Vec3);
    public static void Set(Shader shader, string name, Vector4 value) => Raylib.SetShaderValue(shader, Place(shader, name), value, ShaderUniformDataType.Vec4);
    public static void Set(Shader shader, string name, Color c) => Set(shader, name, new Vector4(c.R, c.G, c.B, c.A) / 255);
    /// <summary>The library stores matrices by columns, .NET by rows.</summary>
    public static void Set(Shader shader, string name, Matrix4x4 value) => Raylib.SetShaderValueMatrix(shader, Place(shader, name), Matrix4x4.Transpose(value));
    public static void Set(Shader shader, string name, Texture2D value) => Raylib.SetShaderValueTexture(shader, Place(shader, name), value);
}
