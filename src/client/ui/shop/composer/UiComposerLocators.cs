using Engine;

namespace KalnClient;

/// <summary>Marks several parts of a template, which can be anywhere in it.</summary>
public sealed class UiComposerComponent : Behaviour
{
    public record struct Locator(string id, Transform locator);

    public List<Locator> Locators { get; private set; } = [];
}

/// <summary>Marks the object to which it belongs.</summary>
public sealed class UiComposerLocatorComponent : Behaviour
{
    public string LocatorId { get; set; } = "";
}

/// <summary>The marked parts of a template. Several parts can have the same mark.</summary>
public sealed class UiComposerLocators(Transform? root)
{
    public readonly Transform? root = root;
    public readonly OrderedDictionary<string, List<Transform>> locators = [];

    public bool TryGetLocators(string id, out List<Transform> places)
    {
        var isThere = locators.TryGetValue(id, out var found);
        places = found ?? [];
        return isThere;
    }

    /// <summary>Gets the parts with the first mark, followed by those with the second.</summary>
    public void GetLocators(string first, string second, out List<Transform> places) => places = [.. locators.GetValueOrDefault(first) ?? [], .. locators.GetValueOrDefault(second) ?? []];

    public void AddLocators(UiComposerLocators other)
    {
        foreach (var (id, places) in other.locators) Of(id).AddRange(places);
    }

    public void RemoveLocators(UiComposerLocators other)
    {
        foreach (var place in other.locators.Values.SelectMany(places => places).ToArray()) RemoveLocator(place);
    }

    public void RemoveLocator(Transform locator)
    {
        foreach (var (id, places) in locators.ToArray())
        {
            places.RemoveAll(place => ReferenceEquals(place, locator));
            if (places.Count == 0) locators.Remove(id);
        }
    }

    internal void Add(string id, Transform place) => Of(id).Add(place);

    private List<Transform> Of(string id) => locators.TryGetValue(id, out var places) ? places : locators[id] = [];
}

public static class UiComposerLocatorsCollector
{
    public static UiComposerLocators Collect(Transform root) => Collect(new UiComposerLocators(root), root);

    /// <summary>Adds the marked parts below the root to the known ones.</summary>
    public static UiComposerLocators Collect(UiComposerLocators locators, Transform root)
    {
        foreach (var marks in root.GetInChildren<UiComposerComponent>(inactive: true))
            foreach (var (id, place) in marks.Locators) locators.Add(id, place);
        foreach (var mark in root.GetInChildren<UiComposerLocatorComponent>(inactive: true)) locators.Add(mark.LocatorId, mark.Transform);
        return locators;
    }
}

public static class LocatorExtensions
{
    /// <summary>Removes all children at once, although they are only destroyed at the end of the frame. Pooled widgets have to be returned before.</summary>
    public static void Clear(this Transform place)
    {
        foreach (var child in place)
        {
            child.SetParent(null, false);
            EngineObject.Destroy(child.SceneObject);
        }
    }

    /// <summary>Marks a part, so that commands can find it. A part can have several marks.</summary>
    public static T Mark<T>(this T it, params ReadOnlySpan<string> ids) where T : Component
    {
        foreach (var id in ids) it.SceneObject.Add<UiComposerLocatorComponent>().LocatorId = id;
        return it;
    }
}
