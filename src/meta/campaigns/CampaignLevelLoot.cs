namespace KalnMeta;

/// <summary>Whether the player knows the hero whose shards a drop table gives.</summary>
public delegate bool HasPlayerDiscoveredChanceOfLaurelHeroYet(string chanceOfDropTableName);

/// <summary>Adds the rewards of a campaign battle to a list that is rolled or shown afterwards.</summary>
public static class CampaignLevelLootConfigDtoExtensions
{
    private static readonly string[] _ofHeroes = ["laurel_", "shards_"];

    public static void AddBaseLoot(this CampaignLevelLootConfigDto? dto, List<Loot> loots)
    {
        foreach (string table in dto?.Base ?? []) Add(loots, LootSource.Base, table);
    }

    /// <summary>Adds the rewards for new stars; each is given once.</summary>
    public static void AddRewardedStarRewards(this CampaignLevelLootConfigDto? dto, List<Loot> loots, int newStars, int previousStars)
    {
        if (previousStars < 1 && newStars >= 1) Add(loots, LootSource.Star1, dto?.star1);
        if (previousStars < 2 && newStars >= 2) Add(loots, LootSource.Star2, dto?.star2);
        if (previousStars < 3 && newStars >= 3) Add(loots, LootSource.Star3, dto?.star3);
    }

    /// <param name="currentStars">The stars that the player has; null for none.</param>
    public static void AddPossibleStarRewardsLeft(this CampaignLevelLootConfigDto? dto, List<Loot> loots, int? currentStars) =>
        dto.AddRewardedStarRewards(loots, 3, currentStars ?? 0);

    /// <param name="chanceRewardDropTablePrefix">The name under which rolls without a hit are counted.</param>
    public static void AddChanceReward(
        this CampaignLevelLootConfigDto? dto, List<Loot> loots, string chanceRewardDropTablePrefix,
        HasPlayerDiscoveredChanceOfLaurelHeroYet hasPlayerDiscoveredChanceOfLaurelHeroYet)
    {
        if (string.IsNullOrEmpty(dto?.chanceOf)) return;
        if (_ofHeroes.Any(start => dto.chanceOf.StartsWith(start, StringComparison.Ordinal)) && !hasPlayerDiscoveredChanceOfLaurelHeroYet(dto.chanceOf)) return;
        Add(loots, LootSource.Chance, $"{chanceRewardDropTablePrefix}#{dto.chanceOf}");
    }

    public static void AddRewardEvenIfLost(this CampaignLevelLootConfigDto? dto, List<Loot> loots) => Add(loots, LootSource.Lost, dto?.rewardEvenIfLost);

    private static void Add(List<Loot> loots, LootSource source, string? table)
    {
        if (!string.IsNullOrEmpty(table)) loots.Add(new(source, table));
    }
}
