using System.Collections.Concurrent;

namespace Engine;

/// <summary>Declares its properties, so that materials can be asked for them without a graphics card.</summary>
public sealed class Shader : Asset
{
    static readonly ConcurrentDictionary<string, int> ids = new();
    static readonly ConcurrentDictionary<string, Shader> all = new();

    readonly Dictionary<int, object> properties = [];

    internal Shader() { }

    /// <summary>The place of its materials in the order of drawing; from 2501 on they are transparent.</summary>
    public int Queue { get; private init; } = 2000;

    /// <summary>Makes a shader known under its name. Each property comes with its value in new materials.</summary>
    public static Shader Define(string name, int queue, params (string Property, object Value)[] properties)
    {
        var shader = new Shader { Name = name, Queue = queue };
        foreach (var (property, value) in properties) shader.properties[Id(property)] = value;
        return all[name] = shader;
    }

    public static Shader? Find(string name) => all.GetValueOrDefault(name);
    public static new int Id(string property) => ids.GetOrAdd(property, static _ => ids.Count + 1);

    /// <summary>For all materials; the last writer wins.</summary>
    public static void SetGlobal(int id, object value) => PerWorld<Dictionary<int, object>>.Current[id] = value;

    internal static object? Global(int id) => PerWorld<Dictionary<int, object>>.Current.GetValueOrDefault(id);
    internal IReadOnlyDictionary<int, object> Properties => properties;
}

public sealed class Material(Shader shader) : Asset
{
    readonly Dictionary<int, object> values = [];
    readonly Dictionary<int, Vector4> windows = [];
    readonly List<string> keywords = [];

    public Shader Shader => shader;

    /// <summary>Whether the shader has the property.</summary>
    public bool Has(int id) => shader.Properties.ContainsKey(id);

    /// <summary>The shader's own value until one is set; nothing for a property that it lacks.</summary>
    public T Get<T>(int id) => Value(id) is T value ? value : default!;

    public void Set(int id, object value)
    {
        values[id] = value;
        Version++;
    }

    /// <summary>The part of the texture that shows: its size and its corner, as fractions.</summary>
    public void SetWindow(int id, Vector2 scale, Vector2 offset)
    {
        windows[id] = new(scale, offset.X, offset.Y);
        Version++;
    }

    public void Keyword(string name, bool on)
    {
        if (!on) keywords.Remove(name);
        else if (!keywords.Contains(name)) keywords.Add(name);
        Version++;
    }

    /// <summary>The shader's until it is set.</summary>
    public int Queue { get => queue ?? shader.Queue; set => queue = value; }
    int? queue;

    /// <summary>Rises with each change, for those who keep a copy elsewhere.</summary>
    internal int Version { get; private set; }
    internal IReadOnlyDictionary<int, object> Values => values;
    internal IReadOnlyList<string> Keywords => keywords;
    internal Vector4 Window(int id) => windows.TryGetValue(id, out var w) ? w : new(1, 1, 0, 0);
    internal object? Value(int id) => values.TryGetValue(id, out var value) || shader.Properties.TryGetValue(id, out value) ? value : null;
}
