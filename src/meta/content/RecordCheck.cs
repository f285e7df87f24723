/*
 * Walks a JSON token and the class it is meant for side by side and reports to ContentFiles what
 * does not fit. Run picks a branch by the type, calls itself for dictionary values, list entries
 * and members, and ends at enum names, which CheckName tests. RunRecord starts the same walk for
 * an object whose class the caller knows. Run looks at names only: where a token has the wrong
 * shape, such as a number in place of a list, it passes over it without a finding.
 */
using System.Collections.Concurrent;
using System.Reflection;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>Finds mistakes that reading ignores: keys that a class does not have, and names that become the unknown member of an enumeration.</summary>
internal static class RecordCheck
{
    /// <summary>
    /// Keeps null as well, so a type that Members declines is not examined again. Concurrent calls
    /// may build the same table twice, which does no harm because both are equal.
    /// </summary>
    private static readonly ConcurrentDictionary<Type, Dictionary<string, Type>?> _members = new();

    public static void Run(ContentFiles files, JToken token, Type type)
    {
        // IsEnum is false for a nullable enum, so the wrapper has to come off before the first
        // test.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type.IsEnum) CheckName(files, token, (string?)(token as JValue), type);
        else if (Generic(type, typeof(Dictionary<,>)) is [var key, var value])
        {
            // Dictionaries and lists are classes too. They are handled before the last branch,
            // which would compare their entries with properties such as Capacity.
            foreach (var property in (token as JObject)?.Properties() ?? [])
            {
                if (key.IsEnum) CheckName(files, property, property.Name, key);
                Run(files, property.Value, value);
            }
        }
        else if (type.IsArray || Generic(type, typeof(List<>)) is not null)
        {
            var element = type.IsArray ? type.GetElementType()! : Generic(type, typeof(List<>))![0];
            foreach (var entry in token as JArray ?? []) Run(files, entry, element);
        }
        else if (token is JObject record && _members.GetOrAdd(type, Members) is { } members)
        {
            // A key with the helper mark is skipped together with everything below it.
            foreach (var property in record.Properties().Where(property => property.Name[0] != ContentFiles.HelperMark))
                if (members.TryGetValue(property.Name, out var member)) Run(files, property.Value, member);
                else files.Report(property, $"{type.Name} has no '{property.Name}'{Nearest(property.Name, members.Keys)}");
        }
    }

    /// <summary>Checks an object whose class is given, where the JSON would usually name it.</summary>
    /// <param name="also">Keys that other code reads.</param>
    public static void RunRecord(ContentFiles files, JToken token, Type type, params string[] also)
    {
        // Asks GetMembers directly instead of the cache, so that even a class that Members would
        // decline is checked. The token has to be an object; the cast throws otherwise.
        var members = GetMembers(type);
        foreach (var property in ((JObject)token).Properties().Where(property => property.Name[0] != ContentFiles.HelperMark && !also.Contains(property.Name)))
        {
            if (members.TryGetValue(property.Name, out var member)) Run(files, property.Value, member);
            else files.Report(property, $"{type.Name} has no '{property.Name}'{Nearest(property.Name, members.Keys)}");
        }
    }

    private static void CheckName(ContentFiles files, JToken place, string? name, Type type)
    {
        // Letter case counts here: for GuildBossDamageType, "Bomb" passes, while "bomb" is
        // reported with the hint that it is written 'Bomb'. Integers pass even if no member has
        // that value.
        if (name is not null && !Enum.IsDefined(type, name) && !int.TryParse(name, out _)) files.Report(place, $"there is no {type.Name} '{name}'{Nearest(name, Enum.GetNames(type))}");
    }

    /// <summary>The fields that a class can have in JSON; null for a class that reads itself.</summary>
    private static Dictionary<string, Type>? Members(Type type)
    {
        // A JObject member holds free JSON, so its keys must not be compared with the properties
        // of JObject itself.
        if (type.IsDefined(typeof(JsonConverterAttribute)) || type.Namespace?.StartsWith("Newtonsoft") == true || !type.IsClass) return null;
        return GetMembers(type);
    }

    private static Dictionary<string, Type> GetMembers(Type type)
    {
        var members = new Dictionary<string, Type>();
        foreach (var member in type.GetMembers(BindingFlags.Public | BindingFlags.Instance))
        {
            var of = member switch { FieldInfo field => field.FieldType, PropertyInfo { CanWrite: true } property => property.PropertyType, _ => null };
            // The table is keyed by the name used in JSON, so a renamed member is found only under
            // its JsonProperty name.
            if (of is not null && !member.IsDefined(typeof(JsonIgnoreAttribute))) members[member.GetCustomAttribute<JsonPropertyAttribute>()?.PropertyName ?? member.Name] = of;
        }
        return members;
    }

    private static Type[]? Generic(Type? type, Type form)
    {
        // Climbs the base classes, so a class derived from List<int> also counts as a list and
        // yields int.
        for (; type is not null; type = type.BaseType)
            if (type.IsGenericType && type.GetGenericTypeDefinition() == form) return type.GetGenericArguments();
        return null;
    }

    private static string Nearest(string name, IEnumerable<string> known) =>
        known.FirstOrDefault(other => other.Equals(name, StringComparison.OrdinalIgnoreCase)) is { } spelled ? $"; it is written '{spelled}'" : "";
}
