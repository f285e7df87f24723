namespace Engine;

/// <summary>Assets of the program itself.</summary>
public static class BuiltIn
{
    /// <summary>None where there is no such asset.</summary>
    public static T? Load<T>(string name) where T : EngineObject
    {
        var known = PerWorld<Dictionary<string, EngineObject?>>.Current;
        if (!known.TryGetValue(name, out var asset) || asset is { Destroyed: true })
            known[name] = asset = Recipes.Make("", name);
        return Recipes.As<T>(asset);
    }
}
