using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Marks a <c>static void Build()</c> of a static class, which may also take the scene. New objects appear in that scene, and hear nothing before it is active.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class SceneRecipeAttribute(string path) : Attribute
{
    public string Path => path;
}

/// <summary>Marks a <c>static SceneObject Impact()</c> of a static class; any other asset will do too. Without a package it is built in.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class RecipeAttribute(string package, string asset) : Attribute
{
    public string Package => package;
    public string Asset => asset;
}

/// <summary>Assets made by code. Each runs once; its object is kept inert outside every scene, and then cloned.</summary>
public static class Recipes
{
    private static readonly ConcurrentDictionary<string, (Func<string, EngineObject?> Make, Action<string>? Forget, Action<string>? Prepare)> _families = new(StringComparer.OrdinalIgnoreCase);
    private static readonly Lock _reading = new();
    private static Found _found = new([], [], 0);

    private sealed record Found(Dictionary<(string, string), MethodInfo> Assets, Dictionary<string, (string Path, MethodInfo Build)> Scenes, int Assemblies);

    /// <summary>Assets whose names start with the prefix are made from the rest of the name.</summary>
    /// <param name="forget">Lets go what the maker keeps for one of them.</param>
    /// <param name="prepare">Starts on other cores what takes long about one of them.</param>
    public static void Family(string prefix, Func<string, EngineObject?> make, Action<string>? forget = null, Action<string>? prepare = null) => _families[prefix] = (make, forget, prepare);

    /// <summary>Somebody will ask for it soon.</summary>
    public static void Prepare(string package, string name)
    {
        if (PerWorld<Kept>.Current.Assets.TryGetValue((package.ToLowerInvariant(), name.ToLowerInvariant()), out var asset) && asset != null) return;
        if (PrefixOf(name) is { } prefix) _families[prefix].Prepare?.Invoke(name[prefix.Length..]);
    }

    /// <summary>The asset itself, which every later call gives too: objects are to be cloned. None where nobody can make it.</summary>
    public static T? Get<T>(string package, string name) where T : EngineObject
    {
        var kept = PerWorld<Kept>.Current.Assets;
        var key = (package.ToLowerInvariant(), name.ToLowerInvariant());
        if (!kept.TryGetValue(key, out var asset) || asset is not null && asset == null) kept[key] = asset = Make(package, name);
        return As<T>(asset);
    }

    /// <summary>The next call makes it anew. An object goes, but not its copies; what somebody still uses stays for as long as that lasts.</summary>
    public static void Forget(string package, string name)
    {
        if (PerWorld<Kept>.Current.Assets.Remove((package.ToLowerInvariant(), name.ToLowerInvariant()), out var asset) && asset is SceneObject && asset != null)
            EngineObject.DestroyNow(asset);
        // The maker may have prepared what was never asked for.
        if (PrefixOf(name) is { } prefix)
            _families[prefix].Forget?.Invoke(name[prefix.Length..]);
    }

    /// <summary>The longest prefix knows best.</summary>
    private static string? PrefixOf(string name) => _families.Keys.Where(k => name.StartsWith(k, StringComparison.OrdinalIgnoreCase)).MaxBy(k => k.Length);

    private sealed class Kept
    {
        public readonly Dictionary<(string, string), EngineObject?> Assets = [];
    }

    /// <summary>None where nobody can make it. What is new hears nothing.</summary>
    internal static EngineObject? Make(string package, string name)
    {
        var world = World.CurrentOrNone;
        var before = world?.BuildInto;
        if (world is not null)
            world.BuildInto = world.Templates;
        try
        {
            if (PrefixOf(name) is { } prefix)
                return _families[prefix].Make(name[prefix.Length..]);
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

    /// <summary>By path, or by name.</summary>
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

    /// <summary>Looks through the assemblies again when some have come since.</summary>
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
