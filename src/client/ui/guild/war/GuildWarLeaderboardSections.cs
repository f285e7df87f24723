using KalnMeta;

namespace KalnClient;

/// <summary>Places that bring the same chest at the end of a season.</summary>
/// <param name="Position">The first, counted from 0.</param>
/// <param name="MaxPosition">The last, or none for all that follow.</param>
public sealed record GuildWarLeaderboardSectionEntry(long Position, long? MaxPosition, string? ChestType);

/// <summary>Which chest each place of a season brings.</summary>
public sealed class GuildWarLeaderboardSections(IReadOnlyList<GuildWarLeaderboardSectionEntry> sections)
{
    public IReadOnlyList<GuildWarLeaderboardSectionEntry> Sections => sections;

    public static GuildWarLeaderboardSections Of(List<GuildWarSeasonEndRewardConfigDto>? rewards, IProductProgression products) =>
        new([.. (rewards ?? []).Select(it => new GuildWarLeaderboardSectionEntry(it.position, it.maxPosition, products.GetChestType(it.chestId)))]);

    /// <summary>The first that holds the place; none for a guild without one.</summary>
    public GuildWarLeaderboardSectionEntry? GetSection(long position) =>
        position < 0 ? null : sections.FirstOrDefault(it => it.Position <= position && !(it.MaxPosition < position));

    public string? GetChestType(long position) => GetSection(position)?.ChestType;
}
