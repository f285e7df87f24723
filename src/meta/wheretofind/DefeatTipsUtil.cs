using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Chooses the tips for a lost battle. A tip whose action leads nowhere now is left out; a tip without an action is always shown.</summary>
public sealed class DefeatTipsUtil(
    IKalnLogger logger, ICampaignProgressions campaignProgressions, IImprovementCalculator improvementCalculator, IUnitProgression unitProgression,
    IResourceProgression resourceProgression, IWhereToFindUtil whereToFindUtil, IFeatureUnlocker featureUnlocker, ITreasureBeachProgression treasureBeachProgression,
    IGuildBossProgression guildBossProgression, IPlayerProgression playerProgression, DefeatTipsDto? config) : IDefeatTipsUtil
{
    private const int UpgradeSlots = 6, TipsShownAtOnce = 3;

    private CampaignDefeatTips _campaignDefeatTips = DefeatTipsParser.ParseCampaignDefeatTips(config, logger);
    private int _debug_FirstTipToShow;

    public void UpdateConfig(DefeatTipsDto? config) => _campaignDefeatTips = DefeatTipsParser.ParseCampaignDefeatTips(config, logger);

    public List<DefeatTip> GetDefeatTips(CampaignAddress campaignAddress)
    {
        if (!_campaignDefeatTips.LevelDefeatTips.TryGetValue(campaignAddress, out CampaignDefeatTip? entry)) return [];
        List<IUnitModel> units = GetEligibleUnits(campaignAddress);
        IEnumerable<string> ids = featureUnlocker.IsFeatureToggleEnabled(FeatureToggle.ShowAllDefeatTips) ? GetNextOfAllTips() : entry.tips;
        return [.. ids.SelectMany(GetLadder).Select(tip => (tip.Action, Tip: new DefeatTip { Text = tip.Text, Icon = tip.Icon, GoToLink = GetLink(tip, units) }))
            .Where(tip => tip.Action == DefeatTipAction.None || tip.Tip.GoToLink != "").Select(tip => tip.Tip)];
    }

    /// <summary>For developers who have switched on ShowAllDefeatTips: the next three of all tips after each defeat.</summary>
    private List<string> GetNextOfAllTips()
    {
        List<string> all = [.. _campaignDefeatTips.LevelDefeatTips.Values.SelectMany(entry => entry.tips).Distinct()];
        List<string> next = [.. all.Skip(_debug_FirstTipToShow).Take(TipsShownAtOnce)];
        _debug_FirstTipToShow += TipsShownAtOnce;
        if (_debug_FirstTipToShow >= all.Count) _debug_FirstTipToShow = 0;
        return next;
    }

    /// <summary>The tip with this id or, if there is none, the tips with the ids id_1, id_2 and so on.</summary>
    private IEnumerable<DefeatTipDefinition> GetLadder(string id)
    {
        if (_campaignDefeatTips.DefeatTips.TryGetValue(id, out DefeatTipDefinition? tip))
        {
            yield return tip;
            yield break;
        }
        for (int i = 1; _campaignDefeatTips.DefeatTips.TryGetValue($"{id}_{i}", out tip); i++) yield return tip;
    }

    /// <returns>The link to the place where the player can follow the tip; empty when there is no such place now.</returns>
    private string GetLink(DefeatTipDefinition tip, List<IUnitModel> units) => tip.Action switch
    {
        DefeatTipAction.Link => IsOpen(tip.Parameter) ? tip.Parameter : "",
        DefeatTipAction.CharacterUpgrade => GetHeroLink(units.Find(
            unit => Enumerable.Range(0, UpgradeSlots).Any(slot => IsAvailable(improvementCalculator.GetForUnitUpgrade(unit.Id, slot))))),
        DefeatTipAction.CharacterAbilityUpgrade => GetHeroLink(units.Find(
            unit => IsAvailable(improvementCalculator.GetForUnitAbility(unit.Id, true)) || IsAvailable(improvementCalculator.GetForUnitAbility(unit.Id, false)))),
        DefeatTipAction.CharacterShards => GetShardsLink(units),
        DefeatTipAction.CampaignLevel => GetBattleLink(ParseCampaignLocation(tip.Parameter)),
        DefeatTipAction.CampaignBoss => GetBossLink(ParseCampaignLocation(tip.Parameter)),
        _ => "",
    };

    private static bool IsAvailable(ImprovementState state) => state.Level == ImprovementLevel.Green;
    private static string GetHeroLink(IUnitModel? unit) => unit == null ? "" : "HeroDetails." + unit.Id;
    private static string GetBattleLink(CampaignType type, string id, int locationIndex) => $"CampaignBattle.{id}.{type}.{locationIndex}";

    private bool IsOpen(string place) => place switch
    {
        "Arena" => featureUnlocker.HasUnlockedPvp() && HasSeenOrSkipped(featureUnlocker.GetGlobalTutorials()?.AfterOpeningArena),
        "Onslaught" => featureUnlocker.HasUnlockedWaves() && HasSeenOrSkipped(featureUnlocker.GetGlobalTutorials()?.AfterOpeningWaves),
        "SalvageRun" => featureUnlocker.HasUnlockedTreasureBeach() && HasSeenOrSkipped(treasureBeachProgression.GetMetaTutorialId()),
        "GuildBoss" => featureUnlocker.HasUnlockedGuildBoss() && HasSeenOrSkipped(guildBossProgression.GetMetaTutorialId()),
        _ => true,
    };

    /// <summary>Also true for tutorials of power levels that the player has skipped by gaining several at once, and when there is no tutorial.</summary>
    private bool HasSeenOrSkipped(string? tutorialId)
    {
        if (string.IsNullOrEmpty(tutorialId) || featureUnlocker.HasSeenTutorial(tutorialId)) return true;
        int claimed = playerProgression.GetClaimedPowerLevel().GetValue();
        for (int level = 1; level <= claimed - 2; level++)
        {
            if (playerProgression.GetTutorialIdOfPowerLevel(new Level(level)) == tutorialId) return true;
        }
        return false;
    }

    // Battles

    private CampaignAddress ParseCampaignLocation(string parameter)
    {
        string[] parts = parameter.Split(' ');
        if (parts.Length is 2 or 3 && int.TryParse(parts[^1], NumberStyles.Integer, CultureInfo.InvariantCulture, out int battle))
        {
            return DefeatTipsParser.CreateCampaignAddress(parts[0], parts.Length == 3 ? parts[1] : null, battle);
        }
        logger.LogError("Could not parse " + parameter + " as a Campaign Location.");
        return new(0, CampaignType.Standard, "campaign1");
    }

    private ICampaignProgression? GetOpenCampaign(CampaignAddress address) =>
        campaignProgressions.GetCampaign(address.CampaignType, address.CampaignId) is { } campaign && !campaign.IsLocked() ? campaign : null;

    private string GetBattleLink(CampaignAddress address) => GetOpenCampaign(address) is { } campaign
        ? GetBattleLink(address.CampaignType, address.CampaignId, Math.Min(campaign.GetLastLocationIndexReached(), address.LocationIndex))
        : "";

    /// <summary>The link to the last boss battle that the player has reached, at most the one of the address.</summary>
    private string GetBossLink(CampaignAddress address)
    {
        if (GetOpenCampaign(address) is not { } campaign) return "";
        int reached = campaign.GetLastLocationIndexReached(), target = address.LocationIndex;
        int? previous = null;
        List<int> bosses = campaign.GetAllBossLocationIndices();
        try
        {
            foreach (int boss in bosses)
            {
                if (boss > reached || boss > target) return previous is { } index ? GetBattleLink(address.CampaignType, address.CampaignId, index) : "";
                if (boss == target) return GetBattleLink(address.CampaignType, address.CampaignId, target);
                previous = boss;
            }
        }
        finally
        {
            ListPool<int>.Release(bosses);
        }
        return GetBattleLink(address.CampaignType, address.CampaignId, Math.Min(reached, target));
    }

    /// <summary>The link to a battle with shards for the hero who lacks least for the next star. Heroes without such a battle are skipped.</summary>
    private string GetShardsLink(List<IUnitModel> units)
    {
        foreach (IUnitModel unit in units.Select(unit => (Unit: unit, Missing: GetMissing(unit))).Where(entry => entry.Missing != null).OrderBy(entry => entry.Missing)
            .Select(entry => entry.Unit))
        {
            if (whereToFindUtil.GetLocationsForRewardId(unit.Id, ResourceCategory.Shards).Find(battle => battle.IsReached && battle.HasAttempts && campaignProgressions.GetCampaign(battle.CampaignType, battle.CampaignId)?.HasWonLocation(battle.LocationIndex) == true) is { } location)
            {
                return GetBattleLink(location.CampaignType, location.CampaignId, location.LocationIndex);
            }
        }
        return "";
    }

    /// <summary>What the hero lacks for the next star, as a number to sort by: shards count for more than orbs, rare orbs for more than common ones.</summary>
    /// <returns>Null when the next star costs neither shards nor orbs.</returns>
    private long? GetMissing(IUnitModel unit)
    {
        long? key = null;
        foreach (ResourceAmount cost in unit.GetUnitProgressionChangeCosts() ?? [])
        {
            if (cost.Category != ResourceCategory.Shards && !cost.Category.IsHeroAscensionOrb()) continue;
            long missing = Math.Max(0, cost.Amount - resourceProgression.GetResourceAmount(cost.Category, cost.Id ?? ""));
            key = (key ?? 0) | (cost.Category == ResourceCategory.Shards
                ? missing << 32
                : Math.Min(255, missing) << 8 * (cost.Category - ResourceCategory.heroAscensionOrbUncommon));
        }
        return key;
    }

    private List<IUnitModel> GetEligibleUnits(CampaignAddress address)
    {
        int index = address.LocationIndex;
        if (campaignProgressions.GetCampaign(address.CampaignType, address.CampaignId) is not { } campaign || campaign.GetCampaignBattle(index) == null) return [];
        var (factions, required) = campaign.GetBattleRestrictions(index) is { } restrictions ? (restrictions.RequiredFactions, restrictions.RequiredUnits) : default;
        bool isFull = required != null && required.Count == campaign.GetBattleInfo(index).DeployableUnitAmount;
        List<IUnitModel> units = unitProgression.GetUnlockedUnitsAndMachines();
        List<IUnitModel> eligible = units.FindAll(
            unit => required?.Contains(unit.Id) == true || !isFull && (factions is not { Count: > 0 } || factions.Contains(unit.GetProperties().FactionId ?? "")));
        ListPool<IUnitModel>.Release(units);
        return eligible;
    }
}
