using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The campaigns' battles of the content, with heroes as if a player owned them.</summary>
public sealed class ContentBattles(GameContent content)
{
    /// <summary>The battles of all campaigns; the first campaign's come first.</summary>
    public IReadOnlyList<CampaignConfigDto> Campaign { get; } = [.. content.Config.battles.campaigns.OrderBy(type => type.Key).SelectMany(type => type.Value).SelectMany(campaign => campaign.battles)];

    /// <summary>A campaign's battle.</summary>
    /// <param name="number">Its place in <see cref="Campaign"/>, counted from 1.</param>
    /// <param name="heroes">Ids, each with ":" and a level if it is not 1.</param>
    /// <param name="player">Who leads the heroes.</param>
    public BattleConfiguration CreateCampaignBattle(int number, IEnumerable<string> heroes, PlayerType player = PlayerType.Human)
    {
        UnitProgressionData owned = new();
        foreach (string hero in heroes) Add(owned, UnitNamingConventions.GetUnitIdWithoutLevel(hero), (int)UnitNamingConventions.GetLevelFromUnitId(hero));
        UnitProgression units = CreateUnitProgression(content, owned);
        BattleConfigBuilder builder = new(
            units, new(content.Config, content.Tiles), new NullLogger(),
            id => content.Boards.Find(board => board.Id == id) ?? throw new ArgumentException($"there is no board '{id}'"));
        return builder.GetCampaignLevelConfig(Campaign[number - 1], id => units.GetUnitOfAnyKind(id), null, units.GetUnlockedUnitsAndMachines(), player);
    }

    /// <summary>The units of a player for whom there is nothing else: no events, no items and no server.</summary>
    public static UnitProgression CreateUnitProgression(GameContent content, IUnitProgressionData owned) => new(
        owned, Placeholder.Of<IUpgradeProgression>(), Placeholder.Of<IResourceProgression>(), Placeholder.Of<IItemProgression>(),
        Placeholder.Of<IConsumableProgression>(), Placeholder.Of<IHeroReleaseEventProgression>(), Placeholder.Of<ILegendaryEventProgression>(),
        Placeholder.Of<IPlayerProgression>(), Placeholder.Of<ILootProgression>(), content.Config.units, Placeholder.Of<IGuildBossProgression>(), null,
        content.Config.units.damageProfiles, content.Config.globalValues, Placeholder.Of<IGameEventService>(),
        new StatsFormula(content.Config, new ItemStatsFormula(content.Config)), new BremPowerFormula(content.Config.units), Placeholder.Of<IQuestEvents>(),
        Placeholder.Of<IQuestEventHandler>(), Placeholder.Of<IQuestProgression>(), Placeholder.Of<IUserProgressionSave>(), new NullLogger(),
        Placeholder.Of<ITracking>(), Placeholder.Of<ITimeSource>(), Placeholder.Of<IInboxProgression>());

    /// <summary>At the first step that allows the level, with abilities of the same level.</summary>
    void Add(UnitProgressionData owned, string hero, int level)
    {
        UnitsConfigDto units = content.Config.units;
        if (!units.lineup.TryGetValue(hero, out var config)) throw new ArgumentException($"there is no hero '{hero}'");
        List<HeroProgressionStepDto> steps = UnitConfigUtil.GetHeroProgressionStepsConfig(units, UnitConfigUtil.IsMachineOfWar(units, hero));
        int step = steps.FindIndex(step => step.maxXpLevel.GetValue() >= level);
        owned.AddUnit(hero).Initialize(
            hero, Math.Max(config.stats.ProgressionIndex, step < 0 ? steps.Count - 1 : step), null, level < 2 ? 0 : units.xpLevels[Math.Min(level - 2, units.xpLevels.Count - 1)],
            new(level), 0, new(level), new(level), null, null);
    }
}
