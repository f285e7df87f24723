using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Loads assets by name or reference, each for a group that is let go as a whole.</summary>
public static partial class KalnAssets
{
    /// <summary>Makes assets that follow from the configuration, by the names of package and asset; none for those that it does not know.</summary>
    public static Func<string, string, EngineObject?>? Source { get; set; }

    /// <summary>Each asset is told with those who want it, and when it goes.</summary>
    public static bool HasDebugLog { get; set; }

    /// <summary>None when there is no such asset.</summary>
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

    /// <summary>In one of the next frames, in the order in which it was asked for; at once where nothing has to be loaded.</summary>
    /// <param name="onAborted">Nobody needs it any more: its group was let go before.</param>
    public static void LoadAssetAsync<T>(AssetReference? reference, string assetBundleGroup, Action<T?> onLoaded, Action? onAborted = null) where T : EngineObject
    {
        if (IsRefused<T>(nameof(LoadAssetAsync))) onLoaded(null);
        else if (IsAtHand<T>(reference, out var asset)) onLoaded(asset);
        else AssetGroups.Of(World.Current).LoadLater(assetBundleGroup, () => onLoaded(LoadAsset<T>(reference, assetBundleGroup)), onAborted);
    }

    /// <inheritdoc cref="LoadAssetAsync{T}(AssetReference, string, Action{T}, Action)"/>
    public static void LoadAssetAsync<T>(string? assetBundleName, string? assetName, string assetBundleGroup, Action<T?> onLoaded, Action? onAborted = null) where T : EngineObject =>
        AssetGroups.Of(World.Current).LoadLater(assetBundleGroup, () => onLoaded(LoadAsset<T>(assetBundleName, assetName, assetBundleGroup)), onAborted);

    /// <summary>That of the object which is loaded; none where either is missing.</summary>
    public static T? TryToLoadComponentFromBundle<T>(AssetReference<SceneObject>? reference, string assetBundleGroup) where T : Component
    {
        if (!IsAssetBundleAvailable(reference)) return null;
        if (LoadAsset<SceneObject>(reference, assetBundleGroup) is { } found) return found.Get<T>();
        KalnViewLogger.Log("KalnAssets.TryToLoadComponentFromBundle: cannot find Asset", KalnCore.LogTopic.AssetBundles, KalnCore.LogLevel.Warning, KalnCore.StackDict.New("assetReference", reference));
        return null;
    }

    /// <summary>Components are reached through their object.</summary>
    private static bool IsRefused<T>(string operation)
    {
        if (!typeof(T).IsSubclassOf(typeof(Component))) return false;
        KalnViewLogger.Log($"KalnAssets.{operation}: Trying to load an asset with a Component type. This doesn't work when running with Asset Bundles.", KalnCore.LogTopic.AssetBundles, KalnCore.LogLevel.Error);
        return true;
    }

    /// <param name="asset">None for a reference to nothing, and for another kind.</param>
    private static bool IsAtHand<T>(AssetReference? reference, out T? asset) where T : EngineObject
    {
        asset = reference?.asset as T ?? (reference?.asset as Component)?.SceneObject as T;
        return reference is null || reference.HasDirectlyLinkedAssetNotComingFromAssetBundles || !reference.HasSourceAsset();
    }

    /// <summary>So many in each frame at most, however quick they are.</summary>
    public static void SetMaxSimultaneousAsyncLoads(int max) => AssetGroups.Of(World.Current).MaxLoads = max;

    /// <summary>A routine that ends when nothing is being loaded.</summary>
    public static IEnumerator WaitForAllLoading()
    {
        while (AssetGroups.Of(World.Current).IsLoading) yield return null;
    }

    /// <summary>False for no reference; true when what it names is on the device.</summary>
    public static bool IsAssetBundleAvailable(AssetReference? reference) => reference != null;

    /// <summary>Keeps what is loaded, or made ahead, for a group too.</summary>
    public static void Take(string assetBundleName, string assetName, string assetBundleGroup) => AssetGroups.Of(World.Current).Take((assetBundleName, assetName), assetBundleGroup);

    /// <summary>All that anybody has asked for since the start.</summary>
    public static IReadOnlyCollection<string> UsedAssetBundles => AssetGroups.Of(World.Current).UsedAssetBundles;

    /// <summary>What no other group uses goes after a moment, unless a group takes it again: a battle that begins anew needs the same.</summary>
    public static void UnloadAssetBundleGroup(string assetBundleGroup, float gracePeriod = 0)
    {
        if (!string.IsNullOrEmpty(assetBundleGroup)) AssetGroups.Of(World.Current).Release(assetBundleGroup, gracePeriod);
    }

    /// <summary>For a moment in which everybody has taken what they need.</summary>
    public static void UnloadUnused() => AssetGroups.Of(World.Current).ForgetUnused();
}
