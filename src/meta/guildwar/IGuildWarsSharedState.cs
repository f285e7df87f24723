namespace KalnMeta;

/// <summary>What both phases of a guild war tell.</summary>
public interface IGuildWarsSharedState
{
    /// <returns>The zone that the player defends, which part of it, and its place among all zones.</returns>
    (WarZoneDto WarZone, int PartIndex, int FlatIndex)? GetMyWarZone();

    /// <summary>The lowest role that may plan the war.</summary>
    GuildMemberRole GetMinimumAdminRole();
}
