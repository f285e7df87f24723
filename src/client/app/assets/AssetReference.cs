using Engine;

namespace KalnClient;

/// <summary>Names an asset by its guid in the packages, or holds it directly. Equal when the guids are.</summary>
public class AssetReference : IEquatable<AssetReference>
{
    public string guid = "";
    public EngineObject? asset;

    public bool HasSourceAsset() => !string.IsNullOrEmpty(guid);
    public bool HasDirectlyLinkedAssetNotComingFromAssetBundles => asset != null;

    public bool Equals(AssetReference? other) => other is not null && guid == other.guid;
    public override bool Equals(object? obj) => Equals(obj as AssetReference);
    public override int GetHashCode() => guid.GetHashCode();
    public static bool operator ==(AssetReference? a, AssetReference? b) => a is null ? b is null : a.Equals(b);
    public static bool operator !=(AssetReference? a, AssetReference? b) => !(a == b);
}

/// <summary>A reference to an asset of one kind.</summary>
public sealed class AssetReference<T> : AssetReference where T : EngineObject
{
    public override string ToString() => $"AssetReference<{typeof(T).Name}> Guid: {guid}";
}
