/*
 * Checks that event modules come through saving and loading with their contents intact. Kinds
 * lists the module types for which the helper creates a real module, so a newly supported type is
 * tested without a change here. Fill and Make call each other to give the fields of a module and
 * its nested records recognisable values by reflection. The test then saves the module inside an
 * event, reads it back and compares both as JSON.
 */
using System.Collections;
using System.Reflection;
using KalnBattle;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta.Tests;

public class EventRecordsTests
{
    public static TheoryData<LiveEventModuleType> Kinds =>
        [.. Enum.GetValues<LiveEventModuleType>().Where(type => LiveEventComponentHelper.CreateModuleData(type) is not UnknownEventModuleData)];

    /// <summary>Every member of the record, and of those in it, gets a value that it does not start with.</summary>
    private static void Fill(object record, int depth)
    {
        foreach (FieldInfo field in record.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance))
        {
            // The type is left alone because the test sets it itself, and a made-up value would no
            // longer match the module. Ignored fields are not written to JSON and could not come
            // back.
            if (field.IsInitOnly || field.IsDefined(typeof(JsonIgnoreAttribute)) || field.Name == "type") continue;
            if (Make(field.FieldType, field.Name, depth) is { } value) field.SetValue(record, value);
        }
    }

    private static object? Make(Type type, string name, int depth)
    {
        // An optional value is filled like its plain counterpart, so that it is not left at null.
        type = Nullable.GetUnderlyingType(type) ?? type;
        // Name and depth make texts differ between fields and levels, so a mix-up shows: "id" on
        // the module itself becomes "id0".
        if (type == typeof(string)) return name + depth;
        if (type == typeof(bool)) return true;
        if (type == typeof(DateTime)) return new DateTime(2026, 1, 2, 3, 4, 5, DateTimeKind.Utc);
        if (type == typeof(TimeSlot)) return new TimeSlot(new(2026, 1, 2, 3, 4, 5, DateTimeKind.Utc), null);
        if (type.IsPrimitive) return Convert.ChangeType(7 + depth, type);
        // The second value is taken because the first is often the default. An enum with one value
        // has to use that one.
        if (type.IsEnum) return Enum.GetValues(type).GetValue(Math.Min(1, Enum.GetValues(type).Length - 1));
        // Ids that wrap a text are built through their constructor. For other value types null
        // tells Fill to keep the start value.
        if (type.IsValueType) return type.GetConstructor([typeof(string)]) is { } fromText ? fromText.Invoke([name]) : null;
        // Records that contain their own kind would otherwise recurse without end.
        if (depth > 6) return null;
        if (type.IsArray || type.IsGenericType && typeof(IList).IsAssignableFrom(type))
        {
            IList list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0]))!;
            if (Make(list.GetType().GetGenericArguments()[0], name, depth + 1) is { } item) list.Add(item);
            return type.IsArray ? null : list;
        }
        if (type.IsGenericType && typeof(IDictionary).IsAssignableFrom(type))
        {
            IDictionary map = (IDictionary)Activator.CreateInstance(type)!;
            // Without both a key and a value the map stays empty, since a null key would throw.
            if (Make(type.GetGenericArguments()[0], name, depth + 1) is { } key && Make(type.GetGenericArguments()[1], name, depth + 1) is { } value) map[key] = value;
            return map;
        }
        if (type.IsAbstract || type.GetConstructor([]) == null) return null;
        object record = Activator.CreateInstance(type)!;
        Fill(record, depth + 1);
        return record;
    }

    [Theory]
    [MemberData(nameof(Kinds))]
    public void AModuleLosesNothingWhenItIsSaved(LiveEventModuleType type)
    {
        LiveEventProgressionDataModule module = LiveEventComponentHelper.CreateModuleData(type);
        module.type = type;
        Fill(module, 0);
        LiveEventsProgressionData saved = new() { liveEvents = [new() { liveEventId = new("e"), components = [module] }] };
        LiveEventsProgressionData read = SavedDataJson.Deserialize<LiveEventsProgressionData>(SavedDataJson.Serialize(saved))!;
        Assert.Equal(JToken.FromObject(saved).ToString(), JToken.FromObject(read).ToString());
    }
}
