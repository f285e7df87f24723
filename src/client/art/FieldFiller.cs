using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using System.Text.Json;
using Engine;
using Engine.Views;

namespace Art;

/// <summary>
/// Fills the fields of an ability's view that would otherwise be set by hand in an editor: effects, curves, colours, clips. The value follows from the name and the type of a field; <c>content/art/looks.json</c> overrides single ones.
/// </summary>
public static class FieldFiller
{
    /// <summary>A field to be filled, and the element of the ability that it belongs to.</summary>
    /// <param name="Sound">The sound of the ability; null for that of its element.</param>
    /// <param name="Stays">Returns, by a field's name, the kind of an effect that stays until it is removed; null for effects that end by themselves.</param>
    public readonly record struct Place(string Class, string Field, Element Element, string? Sound = null, Func<string, string?>? Stays = null)
    {
        internal string? Lasting => Stays?.Invoke(Field);

        /// <summary>The element that the field's name asks for, or else that of the ability.</summary>
        public Element Own => EffectArt.ElementOf(Field, Element);
    }

    private const float ShortTime = 0.3f, LastingSize = 0.7f;

    private static readonly ConcurrentDictionary<Type, Func<Place, object?>> _makers = new()
    {
        [typeof(Curve)] = p => CurveOf(p.Field),
        [typeof(Gradient)] = p => new Gradient((0, Palette.Of(p.Own).Light(0.5f)), (0.5f, Palette.Of(p.Own)), (1, Palette.Of(p.Own).WithAlpha(0))),
        [typeof(Color)] = p => Palette.Of(p.Own),
        [typeof(Material)] = p => EffectPictures.Get(Spot.Glow, true),
        [typeof(Timeline)] = p => new Timeline { Name = p.Field, Duration = 0.5 },
        [typeof(Clip)] = p => new Clip(p.Field, 0.5f),
        [typeof(AudioClip)] = p => SoundArt.Get($"ability_{p.Field}{p.Own}"),
        [typeof(Sprite)] = p => IconArt.Get("active", p.Field),
    };

    /// <summary>Sets how fields of a type are filled, for types that this library does not know, such as the records of projectiles and sounds.</summary>
    public static void For<T>(Func<Place, T> make) => _makers[typeof(T)] = p => make(p);

    private static readonly Lazy<Dictionary<string, JsonElement>> _looks = new(() =>
    {
        for (var folder = AppContext.BaseDirectory; folder is not null; folder = Path.GetDirectoryName(folder))
            if (Path.Combine(folder, "content", "art", "looks.json") is var file && File.Exists(file))
            {
                try
                {
                    return JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(File.ReadAllText(file), new JsonSerializerOptions { ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true })!;
                }
                catch (JsonException e)
                {
                    Log.Write(LogKind.Error, $"The looks of {file} cannot be used: {e.Message}");
                    break;
                }
            }
        return [];
    });

    /// <summary>Fills the fields that are marked and not set yet. Optional fields stay empty.</summary>
    public static void Fill(object visuals, Element element, string? sound = null, Func<string, string?>? stays = null) => Fill(visuals, new(visuals.GetType().Name, "", element, sound, stays), 0);

    private static void Fill(object owner, Place whole, int depth)
    {
        for (var type = owner.GetType(); type is not null && type != typeof(Behaviour) && type != typeof(object); type = type.BaseType)
            foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            {
                if (field.GetCustomAttribute<FromViewAttribute>() is not { } mark) continue;
                var (place, now) = (whole with { Field = field.Name.Trim('_') }, field.GetValue(owner));
                if (Wanted(place) is { } wanted && Read(wanted, field.FieldType, place, mark) is { } set) field.SetValue(owner, set);
                else if (!mark.Optional && IsUnset(now, field) && Make(field.FieldType, place, mark, depth) is { } made) field.SetValue(owner, made);
            }
    }

    private static bool IsUnset(object? value, FieldInfo field) => value switch
    {
        null or EngineObject { } and not null when (value as EngineObject) == null => true,
        IList { Count: 0 } => true,
        float f => f == 0 && (field.Name.Contains("Duration", StringComparison.OrdinalIgnoreCase) || field.Name.EndsWith("Time", StringComparison.OrdinalIgnoreCase)),
        Color c => c == default,
        _ => false,
    };

    private static object? Make(Type type, Place place, FromViewAttribute mark, int depth)
    {
        if (_makers.TryGetValue(type, out var make)) return make(place);
        if (type == typeof(float)) return ShortTime;
        if (type == typeof(SceneObject) || typeof(Component).IsAssignableFrom(type))
        {
            var template = Template(place, place.Lasting ?? EffectArt.KindOf(place.Field), place.Own, place.Lasting == null ? 1 : LastingSize, 0.6f, mark.Needs);
            return type == typeof(SceneObject) ? template : Part(template, type);
        }
        if (type.IsArray)
        {
            var array = Array.CreateInstance(type.GetElementType()!, Math.Max(1, mark.Count));
            for (var i = 0; i < array.Length; i++) array.SetValue(Make(type.GetElementType()!, place, mark, depth + 1), i);
            return array;
        }
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
        {
            var list = (IList)Activator.CreateInstance(type)!;
            for (var i = 0; i < Math.Max(1, mark.Count); i++)
                if (Make(type.GetGenericArguments()[0], place, mark, depth + 1) is { } entry) list.Add(entry);
            return list;
        }
        // Records of settings have marked fields of their own, which are filled as well.
        if (!type.IsClass || type.IsAbstract || typeof(EngineObject).IsAssignableFrom(type) || type == typeof(string) || depth > 3 || type.GetConstructor(Type.EmptyTypes) is null) return null;
        var record = Activator.CreateInstance(type)!;
        Fill(record, place with { Class = place.Class + place.Field, Field = "" }, depth + 1);
        return record;
    }

    /// <summary>Returns a template that is switched off, and shared by all fields that want the same effect.</summary>
    private static SceneObject? Template(Place place, string kind, Element element, float size, float seconds, Type[]? needs)
    {
        var name = place.Lasting == null
            ? string.Create(CultureInfo.InvariantCulture, $"effect:{kind}/{element}/{size}/{seconds}") : string.Create(CultureInfo.InvariantCulture, $"lasting:{kind}/{element}/{size}");
        if (needs is not { Length: > 0 }) return BuiltIn.Load<SceneObject>(name);
        var own = BuiltIn.Load<SceneObject>($"{name}#{place.Class}.{place.Field}");
        foreach (var part in needs)
            if (own is not null && !Array.Exists(own.GetInChildren<Component>(true), part.IsInstanceOfType)) own.Add(part);
        return own;
    }

    private static Component? Part(SceneObject? template, Type type) =>
        template is null ? null : Array.Find(template.GetInChildren<Component>(true), type.IsInstanceOfType) ?? (type.IsAbstract ? null : template.Add(type));

    /// <summary>Returns a curve that suits the name of a field: objects fall faster and faster, speeds stay the same, influence rises and falls, and all other values change evenly.</summary>
    private static Curve CurveOf(string field)
    {
        bool Is(string word) => field.Contains(word, StringComparison.OrdinalIgnoreCase);
        if (Is("drop") || Is("fall")) return new((0, 0), (0.5f, 0.22f), (1, 1));
        // The light at the edge of a body comes quickly and goes slowly. This curve gives how much of it is taken away.
        if (Is("fresnel")) return new((0, 1), (0.2f, 0), (1, 1));
        if (Is("speed")) return new((0, 1), (1, 1));
        if (Is("influence") || Is("height") || Is("arc")) return new((0, 0), (0.5f, 1), (1, 0));
        return Is("MoveTween") || Is("fade") ? Curve.Linear(1, 0) : Curve.Linear(0, 1);
    }

    private static JsonElement? Wanted(Place place) =>
        _looks.Value.TryGetValue($"{place.Class}.{place.Field}", out var own) || _looks.Value.TryGetValue(place.Field, out own) ? own : null;

    private static object? Read(JsonElement value, Type type, Place place, FromViewAttribute mark)
    {
        if (value.ValueKind is JsonValueKind.True or JsonValueKind.False) return type == typeof(bool) ? value.GetBoolean() : null;
        if (value.ValueKind == JsonValueKind.Number) return type == typeof(float) ? value.GetSingle() : type == typeof(int) ? value.GetInt32() : null;
        if (value.ValueKind != JsonValueKind.String || type != typeof(SceneObject) && !typeof(Component).IsAssignableFrom(type)) return null;
        var (kind, element, size, seconds, numbers) = (place.Lasting ?? EffectArt.KindOf(place.Field), place.Own, place.Lasting == null ? 1 : LastingSize, 0.6f, 0);
        foreach (var word in value.GetString()!.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (float.TryParse(word, CultureInfo.InvariantCulture, out var number)) { if (numbers++ == 0) size = number; else seconds = number; }
            else if (Enum.TryParse<Element>(word, true, out var named)) element = named;
            else kind = word;
        var template = Template(place, kind, element, size, seconds, mark.Needs);
        return type == typeof(SceneObject) ? template : Part(template, type);
    }
}
