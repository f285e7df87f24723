using Engine;

namespace KalnClient;

/// <summary>References an asset by its GUID in the packages, or holds it directly. References with the same GUID are equal, those without one if they hold the same asset.</summary>
public class AssetReference : IEquatable<AssetReference>
{
    public string guid = "";
    public EngineObject? asset;

    public bool HasSourceAsset() => !string.IsNullOrEmpty(guid);
    public bool HasDirectlyLinkedAssetNotComingFromAssetBundles => asset != null;

    public bool Equals(AssetReference? other) => other is not null && guid == other.guid && (HasSourceAsset() || asset == other.asset);
    public override bool Equals(object? obj) => Equals(obj as AssetReference);
    public override int GetHashCode() => guid.GetHashCode();
    public static bool operator ==(AssetReference? a, AssetReference? b) => a is null ? b is null : a.Equals(b);
    public static bool operator !=(AssetReference? a, AssetReference? b) => !(a == b);
}

/// <summary>A reference to an asset of a certain type.</summary>
public sealed class AssetReference<T> : AssetReference where T : EngineObject
{
    public override string ToString() => $"AssetReference<{typeof(T).Name}> Guid: {guid}";
}
