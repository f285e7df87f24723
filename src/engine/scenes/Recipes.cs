namespace Engine;

/// <summary>Marks a <c>static void Build(Scene s)</c>.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class SceneRecipeAttribute(string path) : Attribute
{
    public string Path => path;
}

/// <summary>Marks a <c>static SceneObject Impact()</c>.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class RecipeAttribute(string package, string asset) : Attribute
{
    public string Package => package;
    public string Asset => asset;
}

/// <summary>Assets made by code. Each runs once; its object is kept inert outside every scene, and then cloned.</summary>
public static class Recipes
{
    /// <summary>Assets whose names start with the prefix are made from the rest of the name.</summary>
    public static void Family(string prefix, Func<string, EngineObject?> make) => throw Missing.Member();
}
