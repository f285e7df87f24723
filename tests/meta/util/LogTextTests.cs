/*
 * Creates, by reflection, the game's classes that have a ToString of their own and reads their
 * texts. A text that contains the KalnMeta namespace fails the test, since an inherited ToString
 * prints the full type name. Create supplies both the instances and the values of their fields,
 * and where it returns null the type or field is skipped.
 */
using System.Collections;
using System.Reflection;

namespace KalnMeta.Tests;

public class LogTextTests
{
    /// <summary>Whoever reads a log learns nothing from the name of a class.</summary>
    [Fact]
    public void TextsTellWhatIsInThem()
    {
        List<string> bare = [], read = [];
        foreach (Type type in typeof(Reward).Assembly.GetTypes())
        {
            // Records write their own texts.
            if (type.IsValueType || type.GetMethod("<Clone>$") != null || type.GetMethod(nameof(ToString), [])?.DeclaringType?.Assembly != type.Assembly || Create(type) is not { } record) continue;
            // Filled fields bring nested objects into the text; the fields of those nested values
            // stay as their constructors left them.
            foreach (FieldInfo field in type.GetFields().Where(field => !field.IsStatic && !field.IsInitOnly && Create(field.FieldType) != null)) field.SetValue(record, Create(field.FieldType));
            string text = record.ToString() ?? "";
            read.Add(text);
            if (text.Contains($"{nameof(KalnMeta)}.")) bare.Add($"{type.Name}: {text}");
        }
        Assert.Empty(bare);
        // Guards against a pass that proves nothing because the filter or Create let too few types
        // through.
        Assert.True(read.Count > 20);
    }

    /// <returns>None for what is not the game's own, or cannot be made from nothing.</returns>
    private static object? Create(Type type)
    {
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
        {
            if (Create(type.GetGenericArguments()[0]) is not { } item) return null;
            IList list = (IList)Activator.CreateInstance(type)!;
            list.Add(item);
            return list;
        }
        return type.Assembly == typeof(Reward).Assembly && type is { IsClass: true, IsAbstract: false, ContainsGenericParameters: false } && type.GetConstructor([]) != null
            ? Activator.CreateInstance(type)
            : null;
    }
}
