using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Loads assets by name or reference. Each one belongs to a group, which can be unloaded as a whole.</summary>
public static partial class KalnAssets
{
    /// <summary>Creates assets from the configuration by the names of package and asset. Returns null for unknown names.</summary>
    public static Func<string, string, EngineObject?>? Source { get; set; }

    /// <summary>Whether each asset is logged with its users when it is loaded and released.</summary>
    public static bool HasDebugLog { get; set; }

    /// <summary>Returns null if there is no such asset.</summary>
    public static T? LoadAsset<T>(string? assetBundleName, string? assetName, string assetBundleGroup) where T : EngineObject
    {
        if (string.IsNullOrEmpty(assetName)) return null;
        Take(assetBundleName ?? "", assetName, assetBundleGroup);
        if (HasDebugLog) Tell($"{assetBundleName}/{assetName} for {assetBundleGroup}");
        return Source?.Invoke(assetBundleName ?? "", assetName) as T ?? Recipes.Get<T>(assetBundleName ?? "", assetName);
    }

    internal static void Tell(string line) => KalnCore.QMLogger.LogDebug(line, KalnCore.CommonLogCategory.General, KalnCore.LogTopic.AssetBundles);

    /// <inheritdoc cref="LoadAsset{T}(string, string, string)"/>
    public static T? LoadAsset<T>(AssetReference? reference, string assetBundleGroup) where T : EngineObject
    {
        if (IsRefused<T>(nameof(LoadAsset))) return null;
        return IsAtHand<T>(reference, out var asset) ? asset : LoadAsset<T>("", reference!.guid, assetBundleGroup);
    }

    /// <summary>Loads an asset in one of the next frames, in the order of the requests. If nothing has to be loaded, the callback comes at once.</summary>
    /// <param name="onAborted">Called if the group is unloaded before the asset was loaded.</param>
    public static void LoadAssetAsync<T>(AssetReference? reference, string assetBundleGroup, Action<T?> onLoaded, Action? onAborted = null) where T : EngineObject
    {
        if (IsRefused<T>(nameof(LoadAssetAsync))) onLoaded(null);
        else if (IsAtHand<T>(reference, out var asset)) onLoaded(asset);
        else AssetGroups.Of(World.Current).LoadLater(assetBundleGroup, () => onLoaded(LoadAsset<T>(reference, assetBundleGroup)), onAborted);
    }

    /// <inheritdoc cref="LoadAssetAsync{T}(AssetReference, string, Action{T}, Action)"/>
    public static void LoadAssetAsync<T>(string? assetBundleName, string? assetName, string assetBundleGroup, Action<T?> onLoaded, Action? onAborted = null) where T : EngineObject =>
        AssetGroups.Of(World.Current).LoadLater(assetBundleGroup, () => onLoaded(LoadAsset<T>(assetBundleName, assetName, assetBundleGroup)), onAborted);

    /// <summary>Loads an object and returns its component; null if one of them is missing.</summary>
    public static T? TryToLoadComponentFromBundle<T>(AssetReference<SceneObject>? reference, string assetBundleGroup) where T : Component
    {
        if (!IsAssetBundleAvailable(reference)) return null;
        if (LoadAsset<SceneObject>(reference, assetBundleGroup) is { } found) return found.Get<T>();
        KalnViewLogger.Log("KalnAssets.TryToLoadComponentFromBundle: cannot find Asset", KalnCore.LogTopic.AssetBundles, KalnCore.LogLevel.Warning, KalnCore.StackDict.New("assetReference", reference));
        return null;
    }

    /// <summary>Whether the type is refused, because components are found only through their objects.</summary>
    private static bool IsRefused<T>(string operation)
    {
        if (!typeof(T).IsSubclassOf(typeof(Component))) return false;
        KalnViewLogger.Log($"KalnAssets.{operation}: Trying to load an asset with a Component type. This doesn't work when running with Asset Bundles.", KalnCore.LogTopic.AssetBundles, KalnCore.LogLevel.Error);
        return true;
    }

    /// <param name="asset">The asset; null for an empty reference or a wrong type.</param>
    private static bool IsAtHand<T>(AssetReference? reference, out T? asset) where T : EngineObject
    {
        asset = reference?.asset as T ?? (reference?.asset as Component)?.SceneObject as T;
        return reference is null || reference.HasDirectlyLinkedAssetNotComingFromAssetBundles || !reference.HasSourceAsset();
    }

    /// <summary>Limits the number of assets that are loaded in a frame, however fast that is.</summary>
    public static void SetMaxSimultaneousAsyncLoads(int max) => AssetGroups.Of(World.Current).MaxLoads = max;

    /// <summary>Returns a routine that ends when no assets are being loaded.</summary>
    public static IEnumerator WaitForAllLoading()
    {
        while (AssetGroups.Of(World.Current).IsLoading) yield return null;
    }

    /// <summary>Whether the asset is on the device: it is held directly, or something can make it.</summary>
    public static bool IsAssetBundleAvailable(AssetReference? reference) =>
        reference != null && (reference.HasDirectlyLinkedAssetNotComingFromAssetBundles || !reference.HasSourceAsset() || Recipes.Knows("", reference.guid));

    /// <summary>Adds a loaded or prepared asset to another group.</summary>
    public static void Take(string assetBundleName, string assetName, string assetBundleGroup) => AssetGroups.Of(World.Current).Take((assetBundleName, assetName), assetBundleGroup);

    /// <summary>All packages that were used since the start.</summary>
    public static IReadOnlyCollection<string> UsedAssetBundles => AssetGroups.Of(World.Current).UsedAssetBundles;

    /// <summary>All groups that have not been unloaded since they loaded something.</summary>
    public static IReadOnlyCollection<string> UsedGroups => AssetGroups.Of(World.Current).Groups;

    /// <summary>Unloads a group. Assets that no other group uses are released after a moment, unless they are used again, for instance in a restarted battle.</summary>
    public static void UnloadAssetBundleGroup(string assetBundleGroup, float gracePeriod = 0)
    {
        if (!string.IsNullOrEmpty(assetBundleGroup)) AssetGroups.Of(World.Current).Release(assetBundleGroup, gracePeriod);
    }

    /// <summary>Releases all unused assets at once. It is called when all groups have taken the assets that they need.</summary>
    public static void UnloadUnused() => AssetGroups.Of(World.Current).ForgetUnused();
}
