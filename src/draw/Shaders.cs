namespace Draw;

/// <summary>A shader of ours, made when it is first used in a window.</summary>
sealed class Program(string? vertex, string fragment)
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
static class Shaders
{
    static readonly Dictionary<(uint, string), int> places = [];

    /// <summary>A new window knows no shader of an earlier one.</summary>
    public static void OpenWindow() => places.Clear();

    public static int Place(Shader shader, string name) =>
        places.TryGetValue((shader.Id, name), out var at) ? at : places[(shader.Id, name)] = Raylib.GetShaderLocation(shader, name);

    /// <summary>Which texture slot a sampler reads.</summary>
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
