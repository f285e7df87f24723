using System.Collections;
using System.Runtime.CompilerServices;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace KalnMeta;

/// <summary>
/// The form of the saved state. A member that holds what its record starts with is left out, so a record must create its collections and
/// nested records itself. When it is read, a list takes the place of the one there, while dictionaries and records are filled. What only a newer
/// version knows stays with its record, and is written again.
/// </summary>
public static class SavedDataJson
{
    private static readonly ConditionalWeakTable<object, Dictionary<string, JToken>> _ofNewerVersions = [];

    private static readonly JsonSerializerSettings _settings = new()
    {
        ContractResolver = new SavedDataResolver(),
        DateFormatHandling = DateFormatHandling.MicrosoftDateFormat,
        DateTimeZoneHandling = DateTimeZoneHandling.Utc,
    };

    public static string Serialize(object data, bool format = false) =>
        JsonConvert.SerializeObject(data, format ? Formatting.Indented : Formatting.None, _settings);

    public static T? Deserialize<T>(string json) => JsonConvert.DeserializeObject<T>(json, _settings);

    /// <summary>Leaves out what this version cannot read, so that it costs no more than itself.</summary>
    /// <exception cref="JsonException">The text itself is damaged.</exception>
    public static T? Deserialize<T>(string json, Action<string> onLeftOut)
    {
        // A text that breaks off must not pass for one in which the rest is missing.
        JToken.Parse(json);
        JsonSerializer serializer = JsonSerializer.Create(_settings);
        serializer.Error += (_, error) =>
        {
            error.ErrorContext.Handled = true;
            if (error.CurrentObject == error.ErrorContext.OriginalObject) onLeftOut(error.ErrorContext.Error.Message);
        };
        using JsonTextReader reader = new(new StringReader(json));
        return serializer.Deserialize<T>(reader);
    }

    private sealed class SavedDataResolver : DefaultContractResolver
    {
        /// <summary>A record that is missing is not there: nobody expects an entry without one.</summary>
        protected override JsonDictionaryContract CreateDictionaryContract(Type objectType)
        {
            JsonDictionaryContract contract = base.CreateDictionaryContract(objectType);
            if (IsRecord(contract.DictionaryValueType)) contract.OnDeserializedCallbacks.Add(static (read, _) =>
            {
                if (read is not IDictionary entries) return;
                foreach (object key in entries.Keys.Cast<object>().Where(key => entries[key] == null).ToList()) entries.Remove(key);
            });
            return contract;
        }

        protected override JsonArrayContract CreateArrayContract(Type objectType)
        {
            JsonArrayContract contract = base.CreateArrayContract(objectType);
            if (IsRecord(contract.CollectionItemType)) contract.OnDeserializedCallbacks.Add(static (read, _) =>
            {
                if (read is not IList { IsFixedSize: false } items) return;
                while (items.Contains(null)) items.Remove(null);
            });
            return contract;
        }

        private static bool IsRecord(Type? type) => type is { IsValueType: false } && type != typeof(string);

        protected override JsonObjectContract CreateObjectContract(Type objectType)
        {
            JsonObjectContract contract = base.CreateObjectContract(objectType);
            contract.ExtensionDataValueType = typeof(JToken);
            contract.ExtensionDataSetter = (record, name, value) =>
            {
                // Members that are never written have a reason for it.
                if (value is JToken token && name != SavedDataDigest.Name && contract.Properties.GetClosestMatchProperty(name) == null) _ofNewerVersions.GetOrCreateValue(record)[name] = token;
            };
            contract.ExtensionDataGetter = record => _ofNewerVersions.TryGetValue(record, out var members) ? members.Select(it => new KeyValuePair<object, object>(it.Key, it.Value)) : null;
            Lazy<object?> start = new(() => contract.DefaultCreator?.Invoke());
            foreach (JsonProperty property in contract.Properties)
            {
                Type type = property.PropertyType!;
                if (typeof(IList).IsAssignableFrom(type)) property.ObjectCreationHandling = ObjectCreationHandling.Replace;
                bool isCollection = typeof(IEnumerable).IsAssignableFrom(type) && type != typeof(string);
                // None is never written, and nobody expects it where everybody begins with something.
                if (isCollection || property is { Readable: true, Writable: true } && IsRecord(type) && StartOf(property) != null) property.NullValueHandling = NullValueHandling.Ignore;
                property.ShouldSerialize = record =>
                {
                    object? value = property.ValueProvider!.GetValue(record);
                    return isCollection ? value != null : !Equals(value, StartOf(property));
                };
            }
            return contract;

            object? StartOf(JsonProperty property)
            {
                if (start.Value != null) return property.ValueProvider!.GetValue(start.Value);
                return property.PropertyType!.IsValueType ? Activator.CreateInstance(property.PropertyType) : null;
            }
        }
    }
}
