/*
 * Copies scene objects in two passes that share a map from originals to copies. Build first makes
 * the objects and components of the whole tree and records the pairs; then Fill sets the kept
 * fields of the listed components, and Take looks up or makes the value that belongs in each.
 * Settle comes last, on the filled tree. Assets take another path: Asset.Copy clones the asset and
 * has OwnCollections run Take on its collections. The reflection results are cached across copies,
 * while the map serves a single one.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Copies a tree of objects. References to copied objects lead to their copies; all others stay the same.</summary>
internal sealed class Copier
{
    private const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, FieldInfo[]> _kept = new();
    private static readonly ConcurrentDictionary<Type, FieldInfo[]> _references = new();
    private static readonly MethodInfo _memberwise = typeof(object).GetMethod("MemberwiseClone", BindingFlags.Instance | BindingFlags.NonPublic)!;

    /// <summary>
    /// Keys compare by identity, so two equal but separate originals get separate copies, and one
    /// that is referred to twice gets a single copy.
    /// </summary>
    private readonly Dictionary<object, object> _copies = new(ReferenceEqualityComparer.Instance);
    private readonly List<(Component From, Component To)> _components = [];

    public static EngineObject Copy(EngineObject source, Transform? parent)
    {
        if (source == null)
            throw new ArgumentException("There is nothing to copy: the object is missing or destroyed.");
        if (source is Asset asset)
            return asset.Copy();
        var from = source as SceneObject ?? (source as Component)?.SceneObject
            ?? throw new ArgumentException($"{source.GetType().Name} cannot be copied.");
        var copier = new Copier();
        var to = copier.Build(from);
        // Waits until the whole tree is built: a field may refer to a child that Build reaches
        // later, and Take would then keep the original.
        foreach (var (a, b) in copier._components)
            copier.Fill(a, b);
        to.Transform.Settle(parent);
        return (EngineObject)copier._copies[source];
    }

    /// <summary>Gives a copied asset arrays, lists and dictionaries of its own, with the same entries.</summary>
    public static void OwnCollections(Asset asset)
    {
        var own = new Copier();
        for (var t = asset.GetType(); t != typeof(Asset); t = t.BaseType!)
            foreach (var f in t.GetFields(Declared))
                if (f.GetValue(asset) is { } value && (value is Array || IsCollection(value.GetType())))
                    f.SetValue(asset, own.Take(value));
    }

    private SceneObject Build(SceneObject from)
    {
        var to = new SceneObject(from.World, from.Name, from.Transform is RectTransform) { Tag = from.Tag, Layer = from.Layer, Style = from.Style };
        if (!from.ActiveSelf)
            to.SetActive(false);
        _copies[from] = to;
        _copies[from.Transform] = to.Transform;
        to.Transform.TakePlacement(from.Transform);
        for (int i = 1; i < from.Components.Count; i++)
        {
            var copy = to.AddCore(from.Components[i].GetType());
            _copies[from.Components[i]] = copy;
            _components.Add((from.Components[i], copy));
        }
        var children = from.Transform.Children;
        // A doomed child does not enter the map either, so references to it still lead to the
        // original.
        for (int i = 0; i < children.Count; i++)
            if (!children[i].SceneObject.Doomed)
                to.Transform.Adopt(Build(children[i].SceneObject).Transform);
        return to;
    }

    /// <summary>
    /// Writes the fields directly, so property setters and their side effects do not run.
    /// </summary>
    private void Fill(object from, object to)
    {
        foreach (var f in _kept.GetOrAdd(from.GetType(), FindKept))
            f.SetValue(to, Take(f.GetValue(from)));
    }

    /// <summary>Turns a value of the original into the one that the copy has to hold.</summary>
    private object? Take(object? value)
    {
        if (value is null or string)
            return value;
        // Has to come before the next test, which would hand back the original of an object in the
        // tree.
        if (_copies.TryGetValue(value, out object? known))
            return known;
        if (value is EngineObject or Track)   // tracks belong to their timeline
            return value;
        if (value is Delegate d)
            return Redirect(d);
        var type = value.GetType();
        if (type.IsPrimitive || type.IsEnum)
            return value;
        if (value is Array array)
        {
            var copy = (Array)array.Clone();
            // Recorded before the entries are taken, so that an array that contains itself finds
            // its copy instead of recursing without end.
            _copies[value] = copy;
            if (array.Rank == 1 && MayRefer(type.GetElementType()!))
                for (int i = 0; i < copy.Length; i++)
                    copy.SetValue(Take(array.GetValue(i)), i);
            return copy;
        }
        if (IsCollection(type))
        {
            object copy = Activator.CreateInstance(type)!;
            _copies[value] = copy;
            if (value is IDictionary entries)
                foreach (DictionaryEntry e in entries)
                    ((IDictionary)copy).Add(Take(e.Key)!, Take(e.Value));
            else if (value is IList items)
                foreach (object? item in items)
                    ((IList)copy).Add(Take(item));
            return copy;
        }
        if (type.IsValueType)
        {
            foreach (var f in _references.GetOrAdd(type, FindReferences))
                f.SetValue(value, Take(f.GetValue(value)));   // the box is ours: reading a field made it
            return value;
        }
        if (IsClosure(type))
        {
            object copy = _memberwise.Invoke(value, null)!;
            _copies[value] = copy;
            foreach (var f in _references.GetOrAdd(type, FindReferences))
                f.SetValue(copy, Take(f.GetValue(value)));
            return copy;
        }
        // Other classes are shared with the original unless they have a kept field and a
        // parameterless constructor; in a copy, fields that are not kept stay as that constructor
        // left them.
        if (_kept.GetOrAdd(type, FindKept).Length == 0 || type.GetConstructor(Declared, Type.EmptyTypes) is not { } constructor)
            return value;
        object record = constructor.Invoke(null);
        _copies[value] = record;
        Fill(value, record);
        return record;
    }

    /// <summary>Makes a delegate that calls the copy of its target, also where a lambda refers to the target.</summary>
    private Delegate Redirect(Delegate d)
    {
        // A delegate may hold several calls, each with its own target. Calls to static methods or
        // on other kinds of target stay as they are.
        var calls = d.GetInvocationList();
        for (int i = 0; i < calls.Length; i++)
            if (calls[i].Target is { } target && (target is EngineObject || IsClosure(target.GetType())))
                calls[i] = Delegate.CreateDelegate(d.GetType(), Take(target), calls[i].Method);
        return Delegate.Combine(calls)!;
    }

    private static bool IsCollection(Type type) =>
        type.IsGenericType && (type.GetGenericTypeDefinition() == typeof(List<>) || type.GetGenericTypeDefinition() == typeof(Dictionary<,>));

    private static bool IsClosure(Type type) => type.IsDefined(typeof(CompilerGeneratedAttribute), false) && !type.IsValueType;

    /// <summary>
    /// A struct counts only if a field inside it may refer to something: an array of structs with
    /// two floats needs no more than Clone.
    /// </summary>
    private static bool MayRefer(Type type) =>
        !type.IsPrimitive && !type.IsEnum && type != typeof(string) && (!type.IsValueType || _references.GetOrAdd(type, FindReferences).Length > 0);

    private static FieldInfo[] FindReferences(Type type) => [.. type.GetFields(Declared).Where(f => f.FieldType != type && MayRefer(f.FieldType))];

    /// <summary>
    /// Engine classes go by IsSetting; elsewhere public writable fields count, and only in classes
    /// derived from Component. A field with SettingAttribute is kept in both.
    /// </summary>
    private static FieldInfo[] FindKept(Type type)
    {
        var found = new List<FieldInfo>();
        for (var t = type; t is not null && t != typeof(Component) && t != typeof(object); t = t.BaseType)
            foreach (var f in t.GetFields(Declared))
                if (f.IsDefined(typeof(SettingAttribute)) || (t.Assembly == typeof(Copier).Assembly ? IsSetting(t, f) : f is { IsPublic: true, IsInitOnly: false } && t.IsSubclassOf(typeof(Component))))
                    found.Add(f);
        return [.. found];
    }

    private static bool IsSetting(Type owner, FieldInfo f)
    {
        // A backing field yields the name between its angle brackets, and "_speed" yields "Speed".
        // The first character is dropped unread, so a field "Speed" looks for "Peed" and is not
        // kept without such a property.
        string name = f.Name.StartsWith('<') ? f.Name[1..f.Name.IndexOf('>')] : char.ToUpperInvariant(f.Name[1]) + f.Name[2..];
        if (owner.GetProperty(name, Declared) is not { GetMethod.IsPublic: true } property)
            return false;
        if (property.IsDefined(typeof(StateAttribute)))
            return false;
        // A property without a setter still counts if it holds a List or Dictionary, whose entries
        // would otherwise be missing from the copy.
        return property.SetMethod is null ? IsCollection(f.FieldType) : property.SetMethod.IsPublic;
    }
}
