/*
 * Turns a position in a campaign into a part, a place within the part and a boss flag. Config
 * supplies the length of a part for each campaign type, and the static helpers do the same
 * arithmetic without building an address. Location indices and parts both count from zero. A type
 * missing from Config makes the lookup throw, so these calculations are only for campaigns with
 * parts. The extension class at the end sorts campaign types into game modes and elite or not.
 */
namespace KalnBattle;

/// <summary>Where a battle lies in a campaign. A campaign is cut into parts of equal length, each of which ends with its boss.</summary>
public readonly struct CampaignAddress : IEquatable<CampaignAddress>
{
    public readonly CampaignType CampaignType;
    public readonly string CampaignId;
    public readonly string UniqueCampaignId;
    public readonly int LocationIndex;
    public readonly int LocationIndexInPart;
    public readonly int Part;
    public readonly bool IsBossLevel;

    /// <summary>The campaigns that have parts; event campaigns have none.</summary>
    public static IReadOnlyDictionary<CampaignType, IConfig> Config { get; } = new Dictionary<CampaignType, IConfig>
    {
        [CampaignType.Standard] = new StandardConfig(),
        [CampaignType.Elite] = new EliteConfig(),
        [CampaignType.Mirror] = new StandardConfig(),
        [CampaignType.EliteMirror] = new EliteConfig(),
    };

    /// <exception cref="KeyNotFoundException">Campaigns of the type have no parts.</exception>
    public CampaignAddress(int locationIndex, CampaignType campaignType, string campaignId)
    {
        // Location 17 of a standard campaign, with 15 levels to a part, gives part 1 and index 2
        // in that part. Location 17 of an elite one, with 8 levels, gives part 2 and index 1.
        int levels = Config[campaignType].LevelsPerPart;
        (CampaignType, CampaignId, UniqueCampaignId) = (campaignType, campaignId, GetUniqueCampaignId(campaignType, campaignId));
        (LocationIndex, Part, LocationIndexInPart) = (locationIndex, locationIndex / levels, locationIndex % levels);
        IsBossLevel = GetIsBossLevel(locationIndex, campaignType);
    }

    /// <summary>
    /// Takes all values as given, without deriving or comparing them. It does not look into Config,
    /// so it also accepts types without parts; the caller must keep the values consistent.
    /// </summary>
    public CampaignAddress(
        CampaignType campaignType, string campaignId, string uniqueCampaignId, int locationIndex, int locationIndexInPart, int part, bool isBossLevel)
    {
        (CampaignType, CampaignId, UniqueCampaignId) = (campaignType, campaignId, uniqueCampaignId);
        (LocationIndex, LocationIndexInPart, Part, IsBossLevel) = (locationIndex, locationIndexInPart, part, isBossLevel);
    }

    /// <summary>The first location of a part.</summary>
    public static CampaignAddress CreateFromPart(int part, CampaignType campaignType, string campaignId) =>
        new(part * Config[campaignType].LevelsPerPart, campaignType, campaignId);

    /// <summary>
    /// The type's number in front keeps equal campaign ids of different types apart.
    /// </summary>
    public static string GetUniqueCampaignId(CampaignType campaignType, string campaignId) => $"{(int)campaignType}.{campaignId}";

    public static bool GetIsBossLevel(int locationIndex, CampaignType campaignType)
    {
        int levels = Config[campaignType].LevelsPerPart;
        // Adding one turns the zero-based index into a count: in a standard campaign 14 gives 15
        // and is a boss level, while 15 gives 1 and is not.
        return locationIndex % levels + 1 == levels;
    }

    /// <summary>
    /// One before the start of the next part: standard part 0 gives 14, elite part 1 gives 15.
    /// </summary>
    public static int GetBossLocationIndex(int part, CampaignType campaignType) => (part + 1) * Config[campaignType].LevelsPerPart - 1;

    /// <summary>
    /// Leaves out UniqueCampaignId and LocationIndexInPart, which the calculating constructor
    /// derives from values compared here.
    /// </summary>
    public bool Equals(CampaignAddress other) => CampaignId == other.CampaignId && Part == other.Part && CampaignType == other.CampaignType
        && IsBossLevel == other.IsBossLevel && LocationIndex == other.LocationIndex;

    public override bool Equals(object? obj) => obj is CampaignAddress other && Equals(other);

    /// <summary>
    /// Mixes the same five fields that Equals compares, so equal addresses get equal hashes. A null
    /// campaign id, as in a default address, counts as 0, and overflow wraps around.
    /// </summary>
    public override int GetHashCode()
    {
        int hash = LocationIndex;
        hash = unchecked(hash * 397) ^ Part;
        hash = unchecked(hash * 397) ^ (CampaignId?.GetHashCode() ?? 0);
        hash = unchecked(hash * 397) ^ (int)CampaignType;
        return unchecked(hash * 397) ^ (IsBossLevel ? 1 : 0);
    }

    /// <summary>The operators compare the location only, not the parts derived from it.</summary>
    public static bool operator !=(CampaignAddress a, CampaignAddress b) =>
        a.LocationIndex != b.LocationIndex || a.CampaignType != b.CampaignType || a.CampaignId != b.CampaignId;

    /// <inheritdoc cref="operator !="/>
    public static bool operator ==(CampaignAddress a, CampaignAddress b) => !(a != b);

    public interface IConfig
    {
        int LevelsPerPart { get; }
    }

    private sealed class StandardConfig : IConfig
    {
        public int LevelsPerPart => 15;
    }

    private sealed class EliteConfig : IConfig
    {
        public int LevelsPerPart => 8;
    }
}

public static class CampaignTypeExtension
{
    /// <summary>
    /// Kept because Enum.GetNames builds a new array on each call.
    /// </summary>
    private static readonly string[] _names = Enum.GetNames<CampaignType>();

    /// <summary>
    /// Case matters, and one matching name is enough: a text that starts with "EliteMirror" already
    /// matches through "Elite".
    /// </summary>
    public static bool StartsWithCampaignType(string maybeCampaignTypeStartedString) =>
        Array.Exists(_names, name => maybeCampaignTypeStartedString.StartsWith(name, StringComparison.Ordinal));

    /// <summary>
    /// Types without a case of their own, Standard among them, count as the ordinary campaign.
    /// </summary>
    public static GameMode ToGameMode(this CampaignType campaignType) => campaignType switch
    {
        CampaignType.Elite => GameMode.EliteCampaign,
        CampaignType.Mirror => GameMode.MirrorCampaign,
        CampaignType.EliteMirror => GameMode.MirrorEliteCampaign,
        _ => GameMode.Campaign,
    };

    public static bool IsElite(this CampaignType campaignType) => campaignType is CampaignType.Elite or CampaignType.EliteMirror;
}
