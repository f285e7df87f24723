namespace Engine;

/// <summary>Assets that the program itself makes.</summary>
public static class BuiltIn
{
    /// <summary>Loads an asset by name; none where there is no such asset.</summary>
    public static T? Load<T>(string name) where T : EngineObject
    {
        var known = PerWorld<Dictionary<string, EngineObject?>>.Current;
        if (!known.TryGetValue(name, out var asset) || asset is { Destroyed: true })
            known[name] = asset = Recipes.Make("", name);
        return Recipes.As<T>(asset);
    }
}
