using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>
/// Marks a <c>static void Build()</c> of a static class that builds a scene; it may also take the scene. New objects appear in that scene, and their components are told nothing before the scene is active.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class SceneRecipeAttribute(string path) : Attribute
{
    public string Path => path;
}

/// <summary>Marks a static method that makes an asset, such as <c>static SceneObject Impact()</c>. Without a package the asset is built in.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class RecipeAttribute(string package, string asset) : Attribute
{
    public string Package => package;
    public string Asset => asset;
}

/// <summary>Makes assets by code. Each recipe runs once; its object is kept inactive outside every scene, to be cloned.</summary>
public static class Recipes
{
    private static readonly ConcurrentDictionary<string, (Func<string, EngineObject?> Make, Action<string>? Forget, Action<string>? Prepare)> _families = new(StringComparer.OrdinalIgnoreCase);
    private static readonly Lock _reading = new();
    private static Found _found = new([], [], 0);

    private sealed record Found(Dictionary<(string, string), MethodInfo> Assets, Dictionary<string, (string Path, MethodInfo Build)> Scenes, int Assemblies);

    /// <summary>Registers a maker for all assets whose names, or those of their package with a slash behind it, start with a prefix; it gets the rest of the name.</summary>
    /// <param name="forget">Drops what the maker keeps for an asset.</param>
    /// <param name="prepare">Begins on other threads what takes long about making an asset.</param>
    public static void Family(string prefix, Func<string, EngineObject?> make, Action<string>? forget = null, Action<string>? prepare = null) => _families[prefix] = (make, forget, prepare);

    /// <summary>Says that an asset will be needed soon.</summary>
    public static void Prepare(string package, string name)
    {
        if (PerWorld<Kept>.Current.Assets.TryGetValue((package.ToLowerInvariant(), name.ToLowerInvariant()), out var asset) && asset != null) return;
        if (FamilyOf(package, name) is var (prefix, rest)) _families[prefix].Prepare?.Invoke(rest);
    }

    /// <summary>The asset itself, the same one at each call, so objects have to be cloned. None where no recipe makes it.</summary>
    public static T? Get<T>(string package, string name) where T : EngineObject
    {
        var kept = PerWorld<Kept>.Current.Assets;
        var key = (package.ToLowerInvariant(), name.ToLowerInvariant());
        if (!kept.TryGetValue(key, out var asset) || asset is not null && asset == null) kept[key] = asset = Make(package, name);
        return As<T>(asset);
    }

    /// <summary>Whether there is a recipe for an asset.</summary>
    public static bool Knows(string package, string name) => FamilyOf(package, name) != null || Find(f => f.Assets.GetValueOrDefault((package.ToLowerInvariant(), name.ToLowerInvariant()))) != null;

    /// <summary>Drops an asset; the next call makes it again. An object is destroyed, but not its copies; other assets stay alive while somebody uses them.</summary>
    public static void Forget(string package, string name)
    {
        if (PerWorld<Kept>.Current.Assets.Remove((package.ToLowerInvariant(), name.ToLowerInvariant()), out var asset) && asset is SceneObject && asset != null)
            EngineObject.DestroyNow(asset);
        // The maker may have prepared an asset that nobody ever asked for.
        if (FamilyOf(package, name) is var (prefix, rest))
            _families[prefix].Forget?.Invoke(rest);
    }

    /// <summary>Of several prefixes that fit, the longest counts.</summary>
    private static (string Prefix, string Name)? FamilyOf(string package, string name)
    {
        foreach (var whole in (ReadOnlySpan<string>)[name, $"{package}/{name}"])
            if (_families.Keys.Where(k => whole.StartsWith(k, StringComparison.OrdinalIgnoreCase)).MaxBy(k => k.Length) is { } prefix) return (prefix, whole[prefix.Length..]);
        return null;
    }

    private sealed class Kept
    {
        public readonly Dictionary<(string, string), EngineObject?> Assets = [];
    }

    /// <summary>Makes an asset; none where no recipe does. The components of a new object are told nothing yet.</summary>
    internal static EngineObject? Make(string package, string name)
    {
        var world = World.CurrentOrNone;
        var before = world?.BuildInto;
        if (world is not null)
            world.BuildInto = world.Templates;
        try
        {
            if (FamilyOf(package, name) is var (prefix, rest))
                return _families[prefix].Make(rest);
            var key = (package.ToLowerInvariant(), name.ToLowerInvariant());
            return Find(f => f.Assets.GetValueOrDefault(key)) is { } method ? (EngineObject?)Call(method) : null;
        }
        catch (Exception e)
        {
            Log.Exception(e);
            return null;
        }
        finally
        {
            if (world is not null)
                world.BuildInto = before;
        }
    }

    internal static T? As<T>(EngineObject? asset) where T : EngineObject => asset as T ?? (asset as SceneObject)?.Get<T>() ?? (asset as Component)?.SceneObject as T;

    /// <summary>Finds the recipe of a scene by its path or name.</summary>
    internal static (string Path, MethodInfo Build)? SceneOf(string name) => Find(f => f.Scenes.TryGetValue(name, out var scene) ? scene : ((string, MethodInfo)?)null);

    internal static IReadOnlyList<string> ScenePaths
    {
        get
        {
            Find(_ => (object?)null);
            return [.. _found.Scenes.Values.Select(s => s.Path).Distinct().Order(StringComparer.Ordinal)];
        }
    }

    internal static object? Call(MethodInfo method, params object[] arguments) => method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null);

    /// <summary>Looks for a recipe, and again in all assemblies if some were loaded since.</summary>
    private static R? Find<R>(Func<Found, R?> look)
    {
        if (look(_found) is { } known)
            return known;
        lock (_reading)
        {
            var all = AppDomain.CurrentDomain.GetAssemblies();
            if (all.Length != _found.Assemblies)
                _found = Search(all);
        }
        return look(_found);
    }

    private static Found Search(Assembly[] all)
    {
        var result = new Found([], new(StringComparer.OrdinalIgnoreCase), all.Length);
        string engine = typeof(Recipes).Assembly.GetName().Name!;
        var methods = from assembly in all
                      where !assembly.IsDynamic && (assembly == typeof(Recipes).Assembly || assembly.GetReferencedAssemblies().Any(a => a.Name == engine))
                      from type in assembly.GetTypes()
                      where type.IsAbstract && type.IsSealed
                      from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                      select method;
        foreach (var method in methods)
        {
            if (method.GetCustomAttribute<RecipeAttribute>() is { } recipe)
                result.Assets[(recipe.Package.ToLowerInvariant(), recipe.Asset.ToLowerInvariant())] = method;
            if (method.GetCustomAttribute<SceneRecipeAttribute>() is { } scene)
            {
                result.Scenes[scene.Path] = (scene.Path, method);
                result.Scenes.TryAdd(Path.GetFileNameWithoutExtension(scene.Path), (scene.Path, method));
            }
        }
        return result;
    }
}
