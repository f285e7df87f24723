/*
 * Fills the dictionary in two steps: the serializer reads the object with plain texts as keys,
 * then each text is parsed into a key.
 */
using Newtonsoft.Json;

namespace KalnCore;

/// <summary>Reads a dictionary with an enumeration as its key; a key that names no member becomes the fallback member.</summary>
public sealed class EnumKeysJsonConverter<TKey, TValue>(TKey fallback) : JsonConverter where TKey : struct, Enum
{
    public override bool CanWrite => false;

    public override bool CanConvert(Type objectType) => typeof(Dictionary<TKey, TValue>).IsAssignableFrom(objectType);

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null) return null;
        // An existing dictionary is filled in place and keeps the entries that the JSON does not
        // name.
        var result = (Dictionary<TKey, TValue>)(existingValue ?? Activator.CreateInstance(objectType)!);
        foreach (var (name, value) in serializer.Deserialize<Dictionary<string, TValue>>(reader)!)
        {
            // Unknown names share the fallback's entry, where the last value wins. Digits parse as
            // a number, even one without a member.
            result[Enum.TryParse(name, ignoreCase: true, out TKey key) ? key : fallback] = value;
        }
        return result;
    }

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => throw new NotSupportedException();
}
