using System.Diagnostics;
using System.Runtime.CompilerServices;
using Engine;

namespace KalnClient;

/// <summary>Knows which groups use an asset. An asset without a group is released and has to be loaded again.</summary>
internal sealed class AssetGroups
{
    /// <summary>The seconds in which a restarted battle can use its assets again.</summary>
    private const float LeastGrace = 2;

    /// <summary>The milliseconds of each frame for loading in the background.</summary>
    private const double MsOfLoads = 3;

    private static readonly ConditionalWeakTable<World, AssetGroups> _all = [];

    private readonly Dictionary<(string Package, string Name), HashSet<string>> _users = [];
    private readonly Dictionary<(string Package, string Name), float> _unused = [];
    private readonly SortedSet<string> _usedPackages = new(StringComparer.Ordinal);
    private readonly List<(string Group, Action Load, Action? OnAborted)> _loads = [];
    private World? _world;

    public static AssetGroups Of(World world)
    {
        var groups = _all.GetOrCreateValue(world);
        if (groups._world == null) (groups._world = world).FrameEnded += groups.Update;
        return groups;
    }

    public int MaxLoads { get; set; } = int.MaxValue;
    public bool IsLoading => _loads.Count > 0;

    private void Update()
    {
        ForgetUnused(Clock.RealNow);
        var begin = Stopwatch.GetTimestamp();
        for (var i = 0; i < MaxLoads && _loads.Count > 0 && (i == 0 || Stopwatch.GetElapsedTime(begin).TotalMilliseconds < MsOfLoads); i++)
        {
            var next = _loads[0];
            _loads.RemoveAt(0);
            next.Load();
        }
    }

    public void LoadLater(string group, Action load, Action? onAborted) => _loads.Add((group, load, onAborted));

    /// <summary>All packages that were used since the start, including released ones. An asset without a package counts as its own.</summary>
    public IReadOnlyCollection<string> UsedAssetBundles => _usedPackages;

    /// <summary>The groups that use something now.</summary>
    public IReadOnlyCollection<string> Groups => [.. _users.Values.SelectMany(static it => it).Distinct().Order(StringComparer.Ordinal)];

    public void Take((string Package, string Name) asset, string group)
    {
        _usedPackages.Add(asset.Package == "" ? asset.Name : asset.Package);
        if (!_users.TryGetValue(asset, out var groups)) _users[asset] = groups = [];
        if (groups.Add(group)) _unused.Remove(asset);
    }

    public void Release(string group, float grace)
    {
        var aborted = _loads.FindAll(it => it.Group == group);
        _loads.RemoveAll(it => it.Group == group);
        foreach (var (_, _, onAborted) in aborted) onAborted?.Invoke();
        foreach (var (asset, groups) in _users)
        {
            if (groups.Remove(group) && groups.Count == 0) _unused[asset] = Clock.RealNow + MathF.Max(grace, LeastGrace);
        }
    }

    public void ForgetUnused(float until = float.MaxValue)
    {
        if (_unused.Count == 0) return;
        foreach (var (asset, _) in _unused.Where(entry => entry.Value <= until).ToArray())
        {
            _unused.Remove(asset);
            _users.Remove(asset);
            Recipes.Forget(asset.Package, asset.Name);
            if (KalnAssets.HasDebugLog) KalnAssets.Tell($"{asset.Package}/{asset.Name} is let go");
        }
    }
}
