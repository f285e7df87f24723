using System.Collections;
using System.Runtime.CompilerServices;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace KalnMeta;

/// <summary>
/// The format of the saved state. Members with the start value of their record are left out, so a record has to create its collections and nested records itself. When a state is read, lists are replaced, while dictionaries and records are filled. Members that only a newer version knows are kept with their record and written again.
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

    /// <summary>Reads a state. Values that this version can't read are left out, so that the rest is not lost.</summary>
    /// <exception cref="JsonException">The text itself is damaged.</exception>
    public static T? Deserialize<T>(string json, Action<string> onLeftOut)
    {
        // An incomplete text must not be taken for a state in which the rest is missing.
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
        /// <summary>Entries without a record are removed from dictionaries, as no caller expects them.</summary>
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
                // Members that this version knows but never writes are not kept.
                if (value is JToken token && name != SavedDataDigest.Name && contract.Properties.GetClosestMatchProperty(name) == null) _ofNewerVersions.GetOrCreateValue(record)[name] = token;
            };
            contract.ExtensionDataGetter = record => _ofNewerVersions.TryGetValue(record, out var members) ? members.Select(it => new KeyValuePair<object, object>(it.Key, it.Value)) : null;
            Lazy<object?> start = new(() => contract.DefaultCreator?.Invoke());
            foreach (JsonProperty property in contract.Properties)
            {
                Type type = property.PropertyType!;
                if (typeof(IList).IsAssignableFrom(type)) property.ObjectCreationHandling = ObjectCreationHandling.Replace;
                bool isCollection = typeof(IEnumerable).IsAssignableFrom(type) && type != typeof(string);
                // Null is never written for collections and nested records, as callers expect them to exist.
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
