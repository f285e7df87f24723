namespace Engine;

/// <summary>Declares its properties, so that materials can be asked for them without a graphics card.</summary>
public sealed class Shader : Asset
{
    internal Shader() { }

    public static Shader? Find(string name) => throw Missing.Member();
    public static new int Id(string property) => throw Missing.Member();

    /// <summary>For all materials; the last writer wins.</summary>
    public static void SetGlobal(int id, object value) => throw Missing.Member();
}

public sealed class Material(Shader shader) : Asset
{
    public Shader Shader => shader;
    public bool Has(int id) => throw Missing.Member();
    public T Get<T>(int id) => throw Missing.Member();
    public void Set(int id, object value) => throw Missing.Member();
    public void SetWindow(int id, Vector2 scale, Vector2 offset) => throw Missing.Member();
    public void Keyword(string name, bool on) => throw Missing.Member();
    public int Queue { get => throw Missing.Member(); set => throw Missing.Member(); }
}
