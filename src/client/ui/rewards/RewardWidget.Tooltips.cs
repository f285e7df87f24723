/*
 * Builds the tooltips of a reward's tile from _currentReward, which the Show methods set. A tap on
 * the tile leads through HandleOnTapped to ShowTooltip, which tells what the reward is; the static
 * entries lead there too, for callers that have no tile. A tap on the source mark or the condition
 * plate leads to HandleOnRewardSourceTapped, which tells why and how likely the reward is given.
 * Both paths add rows from top to bottom and hand them to the tooltip manager at the end, so the
 * order of the statements is the order on the screen.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed partial class RewardWidget
{
    /// <summary>Explains the reward, its use, and what it was given for.</summary>
    public void HandleOnTapped(SceneObject source)
    {
        // A chest leaves _currentReward null, so the default gives a null reward and nothing is
        // shown.
        var (reward, lootSource, data) = _currentReward switch
        {
            PossibleReward possible => (possible.Reward, possible.Source, possible.AdditionalLootSourceData),
            LootReward won => (won.Reward, won.Source, won.AdditionalLootSourceData),
            _ => default,
        };
        if (reward != null && TooltipManager is { } tooltips) ShowTooltip(source, reward, lootSource, data, tooltips, Player);
    }

    /// <summary>Explains a resource, for tiles of any kind.</summary>
    public static void ShowResourceTooltip(
        SceneObject source, Reward reward, LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData, ITooltipManager tooltipManager, UserProgression? player)
    {
        // A reward without a resource category is ignored, so callers need not check it first.
        if (reward.ResourceCategory != null) ShowTooltip(source, reward, lootSource, additionalLootSourceData, tooltipManager, player);
    }

    /// <summary>Explains a theme or banner for the player's profile.</summary>
    public static void ShowPlayerProfileAssetTooltip(SceneObject source, Reward reward, UserProgression player, ITooltipManager tooltipManager) =>
        ShowTooltip(source, reward, LootSource.Chest, null, tooltipManager, player);

    internal static void ShowTooltip(SceneObject source, Reward reward, LootSource lootSource, IAdditionalLootSourceData? data, ITooltipManager? tooltips, UserProgression? player)
    {
        if (reward.Type == RewardType.Item && player != null)
        {
            // An id that is a whole number, such as "42", is looked up as an item instance, and
            // other ids as an item configuration. If the player has no such item, nothing is
            // shown. Without a player, items get the general rows below instead.
            var item = int.TryParse(reward.Id, out var number) ? player.itemProgression.GetItem(number.ToItemInstanceId()) : player.itemProgression.GetItem(new ItemConfigId(reward.Id));
            if (item != null) tooltips!.ShowItemInfo(source, ArrowPosition.Down, item);
            return;
        }
        var kind = RewardKinds.Of(reward);
        // Stays null unless a global resource carries data of a hero release event. If set, it
        // replaces the usual text.
        var score = reward.IsResourceReward(ResourceCategory.Global) ? data as HeroReleaseEventAdditionalLootSourceData : null;
        var (title, text) = (kind.Title(reward, player), score == null ? kind.Text(reward, player) : KalnLocalization.Tooltips.ScorePoints(score));
        // When the player can choose the reward, the tooltip tells that first.
        if (lootSource == LootSource.Chest && text.Term == RewardKinds.Draft) (title, text) = (text, title);
        // A boost has no text when its season is over.
        if (!Terms.Has(title.Term) || reward.Type == RewardType.SurvivalBoost && text.Term == "") return;
        DynamicTooltipDefinition rows = new();
        // For decorations and rewards of events it does not matter where they come from.
        var hasSource = reward.Type is not (RewardType.Avatar or RewardType.AvatarFrame or RewardType.PlayerProfileTheme or RewardType.PlayerProfileOrnament or RewardType.SurvivalBoost or RewardType.TieredRewardPoints);
        // The reason for a sum in LootParts is not told here, as its parts are listed one by one
        // at the end.
        var isTold = hasSource && lootSource != LootSource.Chest && data is not LootParts && KalnLocalization.Ui.Has_BattlePreviewPopup_LootTooltip_Title_Localized(lootSource, data);
        // The reason is told later for upgrades and for resources that replace a hero, as players first want to know what they are. For a choice among resources it is left out.
        var isResource = reward is { Type: RewardType.Resource, ResourceCategory: not ResourceCategory.Shards };
        // This only moves the reason from above the title to below the description. A hero's
        // shards don't count as a resource here, so their reason stays on top.
        var isToldLater = reward.Type == RewardType.Upgrade || isResource && lootSource == LootSource.HeroUnlockConversion;
        // A hero's rarity takes the top row when no reason is told, and otherwise goes below the
        // description. The two checks on isTold exclude each other, so it appears once.
        var rarity = reward.Type == RewardType.Hero ? RewardKinds.RarityTerm(reward, player) : null;
        if (rarity != null && !isTold) rows.AddInfo(rarity).AddSeparator();
        if (isTold && !isToldLater && !(isResource && lootSource == LootSource.DraftReward)) rows.AddInfo(TellSource).AddSeparator();
        rows.AddTitle(title.On);
        // Upgrades and resources have the description directly below the title; others, and a
        // choice among resources, get a separator. It is added only together with a text, so none
        // is left dangling.
        if (Terms.Has(text.Term)) (reward.Type == RewardType.Upgrade || isResource && lootSource != LootSource.DraftReward ? rows : rows.AddSeparator()).AddDescription(text.On);
        if (score != null && KalnLocalization.Tooltips.ScoreModeOf(score) == GameMode.Campaign) rows.AddSeparator().AddInfo("UI/HeroReleaseEvent_ScorePoints_Campaign_Raid_Tooltip_Description");
        if (rarity != null && isTold) rows.AddSeparator().AddInfo(rarity);
        if (player != null) kind.More?.Invoke(reward, player, rows);
        if (isTold && isToldLater) rows.AddSeparator().AddInfo(TellSource);
        // The amounts of the parts add up to that of the card: a usual 100 and an extra 50 give
        // two rows below a card of 150.
        if (data is LootParts parts)
        {
            rows.AddSeparator();
            foreach (var part in parts.All)
                rows.AddInfo(text => text.Show("UI/Reward_Extra", ("SOURCE", KalnLocalization.Ui.BattlePreviewPopup_LootTooltip_Title_Term(part.Source, part.Data)), ("AMOUNT", part.Amount)));
        }
        tooltips!.ShowDynamicTooltip(source, ArrowPosition.Down, rows, replaceExistingTooltip: true);

        void TellSource(Localize info) => KalnLocalization.Ui.BattlePreviewPopup_LootTooltip_Title(info, lootSource, data);
    }

    /// <summary>Explains why the reward is given, and how likely it is.</summary>
    public void HandleOnRewardSourceTapped(SceneObject source)
    {
        // As in Show, a base reward with a probability counts as one of chance. It would otherwise
        // be turned away by the check for Base below.
        var (reward, lootSource, data, probability) = _currentReward switch
        {
            PossibleReward possible => (possible.Reward, possible.HasProbability && possible.Source == LootSource.Base ? LootSource.Chance : possible.Source, possible.AdditionalLootSourceData, possible.Probability),
            LootReward won => (won.Reward, won.Source, won.AdditionalLootSourceData, 0),
            _ => default,
        };
        if (reward == null || lootSource is LootSource.Base or LootSource.UnitLoot || TooltipManager is not { } tooltips) return;
        DynamicTooltipDefinition rows = new();
        switch (lootSource)
        {
            // Another reward of the same table may come instead.
            case LootSource.Chest when _currentReward is PossibleReward entry && MayStayAway(entry):
                // The probability is told here already, so the addition after the switch leaves
                // out chests.
                rows.AddTitle("UI/BattlePreviewPopup_LootTooltip_Title_Chance").AddSeparator().AddDescription(text => text.Show("UI/RewardMaybe_Text", ("PROBABILITY", KalnLocalization.Ui.FormatProbability(probability))));
                break;
            case >= LootSource.SurvivalMedalBronze and <= LootSource.SurvivalRarityLegendary:
                // Medals come before rarities in this range. The offset of the first medal is 0,
                // but that of the first rarity is 1, as Uncommon is the second value of Rarity.
                // ShowSource converts in the same way, so both depend on the order of LootSource.
                var isMedal = lootSource <= LootSource.SurvivalMedalPlatinum;
                rows.AddTitle("UI/Survival_BPP_Milestone_Header_Generic").AddSeparator().AddDescription(text => text.Show(
                    isMedal ? "UI/Survival_BPP_Milestone_Title_Medal" : "UI/Survival_BPP_Milestone_Title_RarityUp",
                    isMedal ? ("MEDAL", KalnLocalization.Survival.MedalTerm((Medal)(lootSource - LootSource.SurvivalMedalBronze)))
                        : ("RARITY", KalnLocalization.Ui.RarityNameTerm((Rarity)(lootSource - LootSource.SurvivalRarityUncommon + 1)))));
                break;
            // Without the event's data there is no tooltip at all. This case has to stand before
            // the next one, which has the same range without the condition.
            case >= LootSource.CampaignEventMedalBronze and <= LootSource.CampaignEventMedalGold when data is not CampaignEventAdditionalLootSourceData: return;
            case >= LootSource.CampaignEventMedalBronze and <= LootSource.CampaignEventMedalGold:
                var medal = (Medal)(lootSource - LootSource.CampaignEventMedalBronze);
                rows.AddTitle("CampaignEvents/Ce_BPP_Label_OneTimeReward").AddSeparator().Add(new DynamicTooltipMedal(medal, GameMode.CampaignEvent));
                if (data is CampaignEventAdditionalLootSourceData { PointsConfig: { } points }) rows.AddInfo(text => KalnLocalization.CampaignEvent.MilestoneReward_Tooltip_Medal(text, medal, points));
                break;
            default:
                // Stays null for rewards that are not drop tables, and without a player.
                DropTableType? table = reward.IsDropTable() ? Player?.LootProgression.GetDropTableType(reward.Id!) : null;
                rows.AddTitle(title => KalnLocalization.Ui.BattlePreviewPopup_LootTooltip_Source_Title(title, lootSource, table, data)).AddSeparator()
                    .AddDescription(text => KalnLocalization.Ui.BattlePreviewPopup_LootTooltip_Source_Description(text, lootSource, table, data, probability));
                if (lootSource == LootSource.Chance && _currentReward is PossibleReward { IsUsingMercySystem: true } rolled)
                    rows.AddSeparator().AddDescription(text => KalnLocalization.Ui.BattlePreviewPopup_LootTooltip_Source_Mercy(text, rolled));
                break;
        }
        // An earned reward can still depend on chance: for two stars at 30%, the switch explains
        // the stars and this adds the 30%. The other branch does so for unearned sources below
        // 100%, with a title. Rewards of pure chance match neither, as the switch has already told
        // their probability.
        if (_currentReward is PossibleReward { HasProbability: true } && IsEarned(lootSource))
            rows.AddSeparator().AddDescription(text => KalnLocalization.Ui.BattlePreviewPopup_LootTooltip_Source_Description(text, LootSource.Chance, null, null, probability));
        else if (lootSource != LootSource.Chest && _currentReward is PossibleReward other && MayStayAway(other))
            rows.AddSeparator().AddTitle("UI/BattlePreviewPopup_LootTooltip_Title_Chance").AddDescription(text => KalnLocalization.Ui.PossibleRewardWithProbability(text, probability));
        tooltips.ShowDynamicTooltip(source, ArrowPosition.Down, rows, replaceExistingTooltip: true);
    }
}
