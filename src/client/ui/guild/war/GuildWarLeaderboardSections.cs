using KalnMeta;

namespace KalnClient;

/// <summary>A range of places that bring the same chest at the end of a season.</summary>
/// <param name="Position">The first place, counted from 0.</param>
/// <param name="MaxPosition">The last place; null for all that follow.</param>
public sealed record GuildWarLeaderboardSectionEntry(long Position, long? MaxPosition, string? ChestType);

/// <summary>The chests that the places of a season bring.</summary>
public sealed class GuildWarLeaderboardSections(IReadOnlyList<GuildWarLeaderboardSectionEntry> sections)
{
    public IReadOnlyList<GuildWarLeaderboardSectionEntry> Sections => sections;

    public static GuildWarLeaderboardSections Of(List<GuildWarSeasonEndRewardConfigDto>? rewards, IProductProgression products) =>
        new([.. (rewards ?? []).Select(it => new GuildWarLeaderboardSectionEntry(it.position, it.maxPosition, products.GetChestType(it.chestId)))]);

    /// <summary>The first section with this place; null for a guild without a place.</summary>
    public GuildWarLeaderboardSectionEntry? GetSection(long position) =>
        position < 0 ? null : sections.FirstOrDefault(it => it.Position <= position && !(it.MaxPosition < position));

    public string? GetChestType(long position) => GetSection(position)?.ChestType;
}
