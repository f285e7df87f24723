using System.Collections.Concurrent;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnCore;

/// <summary>Reads objects whose class depends on their members.</summary>
public static class JsonTree
{
    /// <param name="create">Creates the empty object. If it is null, the JSON is skipped.</param>
    public static object? Read(JsonReader reader, JsonSerializer serializer, Func<JObject, object?> create)
    {
        // Such objects within others use the same tree. If each had its own, every level would copy all that is inside.
        if (reader is JTokenReader { CurrentToken: JObject json })
        {
            var instance = create(json);
            if (instance == null) reader.Skip();
            else serializer.Populate(reader, instance);
            return instance;
        }
        using var tree = ForeignJson.ReadTree(reader);
        tree.Culture = reader.Culture;
        tree.DateFormatString = reader.DateFormatString;
        tree.DateParseHandling = reader.DateParseHandling;
        tree.DateTimeZoneHandling = reader.DateTimeZoneHandling;
        tree.FloatParseHandling = reader.FloatParseHandling;
        tree.MaxDepth = reader.MaxDepth;
        tree.SupportMultipleContent = reader.SupportMultipleContent;
        tree.Read();
        return Read(tree, serializer, create);
    }
}

/// <summary>
/// Reads and writes objects of several classes, where one member names the class. All members that have a value are written, including zero and false, whatever the serializer leaves out elsewhere.
/// </summary>
public abstract class PolymorphicJsonConverter<T> : JsonConverter where T : class
{
    private static readonly ConcurrentDictionary<Type, (string Name, Func<object, object?> Read, JsonConverter? Converter)[]> _members = new();

    public override bool CanConvert(Type objectType) => typeof(T).IsAssignableFrom(objectType);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        if (value == null)
        {
            writer.WriteNull();
            return;
        }
        writer.WriteStartObject();
        foreach (var (name, read, converter) in _members.GetOrAdd(value.GetType(), FindMembers))
        {
            if (read(value) is not { } member) continue;
            writer.WritePropertyName(name);
            if (converter != null) converter.WriteJson(writer, member, serializer);
            else serializer.Serialize(writer, member);
        }
        writer.WriteEndObject();
    }

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        return JsonTree.Read(reader, serializer, json =>
        {
            var instance = Create(json);
            // A field that is declared as one certain class gets that class, whatever the JSON says.
            return instance == null || objectType.IsInstanceOfType(instance) || objectType.IsAbstract ? instance : Activator.CreateInstance(objectType);
        });
    }

    /// <summary>An empty object of the class that the JSON names.</summary>
    protected abstract T? Create(JObject json);

    private static (string, Func<object, object?>, JsonConverter?)[] FindMembers(Type type) =>
    [
        .. type.GetProperties().Where(IsWritten).Select(property => (property.Name, (Func<object, object?>)property.GetValue, FindConverter(property))),
        .. type.GetFields(BindingFlags.Public | BindingFlags.Instance).Where(field => !field.IsDefined(typeof(JsonIgnoreAttribute)))
            .Select(field => (field.Name, (Func<object, object?>)field.GetValue, FindConverter(field))),
    ];

    private static JsonConverter? FindConverter(MemberInfo member) =>
        member.GetCustomAttribute<JsonConverterAttribute>() is { } attribute
            ? (JsonConverter?)Activator.CreateInstance(attribute.ConverterType, attribute.ConverterParameters)
            : null;

    private static bool IsWritten(PropertyInfo property) =>
        property.GetIndexParameters().Length == 0 && property.GetMethod is { IsPublic: true, IsStatic: false }
        && !property.IsDefined(typeof(JsonIgnoreAttribute))
        && (property.IsDefined(typeof(JsonPropertyAttribute)) || property.SetMethod is { IsPublic: true });
}

/// <summary>Chooses the class by the enumeration member under "type".</summary>
public abstract class AEnumTypeToClassJsonConverter<TEnum, T> : PolymorphicJsonConverter<T> where TEnum : struct, Enum where T : class
{
    protected abstract IReadOnlyDictionary<TEnum, Func<T>> Creators { get; }

    /// <summary>The value for a missing or unknown type.</summary>
    protected abstract TEnum DefaultType { get; }

    /// <summary>Creates the object for a type that has no creator.</summary>
    protected abstract T CreateDefault();

    protected override T Create(JObject json)
    {
        if (!Enum.TryParse((string?)(json["type"] as JValue), out TEnum type)) type = DefaultType;
        return Creators.TryGetValue(type, out Func<T>? create) ? create() : CreateDefault();
    }
}

/// <summary>Chooses the class by a text.</summary>
public abstract class ATypeToClassJsonConverter<T> : PolymorphicJsonConverter<T> where T : class
{
    protected virtual string TypeFieldName => "Type";

    protected abstract IReadOnlyDictionary<string, Type> Types { get; }

    /// <summary>The class for a missing or unknown text.</summary>
    protected abstract Type DefaultType { get; }

    protected override T? Create(JObject json) =>
        Activator.CreateInstance((string?)(json[TypeFieldName] as JValue) is { } name && Types.TryGetValue(name, out Type? type) ? type : DefaultType) as T;
}
