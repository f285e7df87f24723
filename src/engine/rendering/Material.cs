using System.Collections.Concurrent;

namespace Engine;

/// <summary>A way of drawing. It declares its properties, so that materials can be asked for them without a graphics card.</summary>
public sealed class Shader : Asset
{
    private static readonly ConcurrentDictionary<string, int> _ids = new();
    private static readonly ConcurrentDictionary<string, Shader> _all = new();

    private readonly Dictionary<int, object> _properties = [];

    internal Shader() { }

    /// <summary>When things of this shader are drawn, by default; from 2501 on they are transparent.</summary>
    public int Queue { get; private init; } = 2000;

    /// <summary>Defines a shader. Each property comes with the value that new materials have.</summary>
    public static Shader Define(string name, int queue, params (string Property, object Value)[] properties)
    {
        var shader = new Shader { Name = name, Queue = queue };
        foreach (var (property, value) in properties) shader._properties[Id(property)] = value;
        return _all[name] = shader;
    }

    public static Shader? Find(string name) => _all.GetValueOrDefault(name);
    public static new int Id(string property) => _ids.GetOrAdd(property, static _ => _ids.Count + 1);

    /// <summary>Sets a value for all materials.</summary>
    public static void SetGlobal(int id, object value) => PerWorld<Dictionary<int, object>>.Current[id] = value;

    internal static object? Global(int id) => PerWorld<Dictionary<int, object>>.Current.GetValueOrDefault(id);
    internal IReadOnlyDictionary<int, object> Properties => _properties;
}

public sealed class Material(Shader shader) : Asset
{
    private readonly Dictionary<int, object> _values = [];
    private readonly Dictionary<int, Vector4> _windows = [];
    private readonly List<string> _keywords = [];

    public Shader Shader => shader;

    /// <summary>Whether the shader has the property.</summary>
    public bool Has(int id) => shader.Properties.ContainsKey(id);

    /// <summary>A property's value: the shader's own until one is set, and the default of T for a property that the shader lacks.</summary>
    public T Get<T>(int id) => Value(id) is T value ? value : default!;

    public void Set(int id, object value)
    {
        _values[id] = value;
        Version++;
    }

    /// <summary>Shows only a part of the texture: scale is its size and offset its corner, as fractions.</summary>
    public void SetWindow(int id, Vector2 scale, Vector2 offset)
    {
        _windows[id] = new(scale, offset.X, offset.Y);
        Version++;
    }

    public void Keyword(string name, bool on)
    {
        if (!on) _keywords.Remove(name);
        else if (!_keywords.Contains(name)) _keywords.Add(name);
        Version++;
    }

    /// <summary>When things of this material are drawn; as the shader says unless it is set.</summary>
    public int Queue { get => _queue ?? shader.Queue; set => _queue = value; }
    private int? _queue;

    /// <summary>Grows with each change, so that copies elsewhere can be compared.</summary>
    internal int Version { get; private set; }
    internal IReadOnlyDictionary<int, object> Values => _values;
    internal IReadOnlyList<string> Keywords => _keywords;

    /// <summary>The part of the texture that <see cref="SetWindow"/> has chosen; all of it by default.</summary>
    public Vector4 Window(int id) => _windows.TryGetValue(id, out var w) ? w : new(1, 1, 0, 0);
    internal object? Value(int id) => _values.TryGetValue(id, out var value) || shader.Properties.TryGetValue(id, out value) ? value : null;
}
