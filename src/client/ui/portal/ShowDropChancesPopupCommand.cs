/*
 * Turns chests, reward lists, portals and the battle pass into the data of one popup that lists
 * contents and chances. Each Execute method has a tree of chances built, passes it through
 * Content, which stacks the entries, and hands the result to Show. For portals, GetPortalChances
 * is the common source of the popup, its banner, the tooltips and the text on the confirmation
 * popup, so that these agree. The command keeps nothing but the menus, which is why
 * ViewCommandExecutor makes a new one for each call.
 */
using Engine;
using KalnMeta;
using static KalnClient.DropTablePopup;

namespace KalnClient;

/// <summary>Shows the possible contents of chests, offers, the portal and the battle pass, with their chances.</summary>
public sealed class ShowDropChancesPopupCommand(MenuSystems menus)
{
    /// <summary>The data about the next certain hero that players read. Chances are in percent.</summary>
    public sealed record MercySystemData(
        bool IsMercySystemActive, int MercySystemActivationThreshold, int TotalRollsUntilHitGuaranteed, int CurrentRollsWithoutHit, double ChanceOfHitInNextDrop,
        double ChanceOfHitWithoutMercy, double ChanceOfHitAddedFromMercy, double ChanceOfHitIncreaseFromNextMiss, bool IsHitGuaranteedNextRoll);

    private const string OfShards = "UI/DropChancesPopup_MercySystem_Banner_Shards", AboutShards = "UI/DropChancesPopup_MercySystem_Tooltip_Shards";
    /// <summary>
    /// Each term is given twice because the overrides have separate keys for the active and the
    /// inactive state, and the wording for shards is the same in both.
    /// </summary>
    private static readonly DropTablePopupMercyLocaOverrides _shards = new(OfShards, OfShards, AboutShards, AboutShards);

    /// <summary>
    /// Read through the menus at each use, so that the command holds no player data of its own.
    /// </summary>
    private IDropChanceCalculator Chances => menus.Player.DropChanceCalculator;
    private IProductProgression Products => menus.Player.productsProgression;

    /// <summary>
    /// A single chest is treated as a ladder of one tier. A null cost is passed on as it is; the
    /// exclamation mark only quiets the compiler.
    /// </summary>
    public void Execute(ChestId chestId, ProductCost? productCost) => Execute([new(chestId, productCost!)], 0);

    /// <param name="startIndex">The index of the tier that is shown first.</param>
    public void Execute(List<ChestTierData> chestTierData, int startIndex)
    {
        // The title below reads the first tier, so an empty list has to end here, and no popup is
        // shown.
        if (chestTierData.Count == 0) return;
        // Each chest is listed once, as long ladders such as that of the quests repeat a few chests.
        var chests = chestTierData.Select(tier => tier.ChestId).Distinct().ToDictionary(chest => chest, chest => Content(
            Chances.BuildDropChanceTree(chest, applyMercyState: false), DropTablePopupVisualType.Chest, KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_CrateContents) with
        {
            ChestType = Products.GetChestType(chest),
        });
        // Tiers A, B, A build two trees but give three pages. The copy made by "with" lets pages
        // of the same chest have their own cost and headline, and startIndex counts these pages,
        // not the distinct chests.
        Show(new(
            [.. chestTierData.Select((tier, i) => chests[tier.ChestId] with
            {
                ProductCost = tier.ProductCost,
                DropTableNavigationHeadline = label => KalnLocalization.Ui.ChestScreen_ChestTier(label, ViewCommandExecutor.GetTierInLadder(Products, chestTierData, i)),
            })],
            label => label.Show(Products.GetChestNameLocalizationTerm(chestTierData[0].ChestId)), StartIndex: startIndex));
    }

    /// <param name="headerText">The title in the player's language.</param>
    public void Execute(List<PossibleReward> rewards, string headerText, DropTablePopupVisualType visualType) => Show(new(
        [Content(
            Chances.BuildDropChanceTree(rewards, applyMercyState: false, useProbabilityHandlingForRewardList: false), visualType,
            visualType == DropTablePopupVisualType.Offer ? KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_OfferContents
                : KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_DropChances)],
        label => label.Show("RawText", ("TEXT", headerText))));

    public void ExecuteForSummoningPortal(string summoningPortalId, string? titleKey, DropTablePopupMercyLocaOverrides? popupMercyLocaOverrides)
    {
        // A portal without a drop table gives an empty list and no mercy data. The popup is still
        // shown then, but without a banner.
        var (entries, mercy) = GetPortalChances(summoningPortalId);
        // Overrides from the caller win, and the texts about shards only step in where there are
        // none. This has to be settled before Show, as the banner and its info button both use the
        // result.
        if (BringsOnlyShards(entries)) popupMercyLocaOverrides ??= _shards;
        Show(new(
            [Content(entries, DropTablePopupVisualType.GenericDropTable, KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_DropChances) with
            {
                // After the first summon only the usual chances matter, so that the fixed first drop is not mentioned.
                HasHardcodedDrops = IsFirstSummon(mercy), Options = new(true, true, true),
            }],
            label => KalnLocalization.Ui.ShopScreen_Categories_Title_SummoningPortal(label, titleKey),
            Banner: mercy == null ? null : label => ShowBanner(label, mercy, popupMercyLocaOverrides),
            OnBannerInfoButtonClicked: anchor => HandleOnMercySystemInfoButtonPressed(anchor, summoningPortalId, popupMercyLocaOverrides)));
    }

    /// <returns>The possible rewards of the next summon, and the data about the next certain hero.</returns>
    public (List<DropChanceEntry> Entries, DropChanceWithMercyDetails? Mercy) GetPortalChances(string summoningPortalId)
    {
        // An empty list instead of null lets callers go through the entries without a check.
        if (Products.GetSummoningPortalDropTableId(summoningPortalId) is not { } table) return ([], null);
        // Unlike for chests and reward lists, the mercy state is applied, so that the chances take
        // the player's misses so far into account.
        var entries = Chances.BuildDropChanceTree(table, applyMercyState: true, useProbabilityHandlingForRewardList: false);
        // When the portal has no mercy root, or the root is not found in the tree, the chances are
        // still valid and only the mercy data is missing.
        if (Products.GetSummoningPortalMercyRoot(summoningPortalId) is not { } root || entries.FindDropChanceEntry(root) is not { } portal) return (entries, null);
        // The first summon always brings a hero, whatever the chances are.
        if (portal is { HasHardcodedDrops: true, MercyDetails: { } mercy } && menus.Player.LootProgression.GetCurrentIndexOfHardcodedDrop(root) == 0) (mercy.isNextRollGuaranteedHit, mercy.rollsLeftForGuaranteedHit) = (true, 1);
        // For a first summon the details now say "guaranteed, one roll left", while
        // isMercySystemActive has been left as it was. IsFirstSummon recognises the case by a
        // guarantee without an active system.
        return (entries, portal.MercyDetails);
    }

    /// <summary>Whether a summon only brings shards, as the player already has all possible heroes.</summary>
    public bool BringsOnlyShards(IEnumerable<DropChanceEntry> entries)
    {
        var heroes = GetHeroes(entries).ToList();
        // The count is checked because TrueForAll is true for an empty list, and a table without
        // heroes must not be described as one of shards. Heroes that still wait for their
        // introduction count as owned.
        return heroes.Count > 0 && heroes.TrueForAll(hero => menus.Player.UnitProgression.HasUnitUnlocked(hero) || menus.Player.UnitProgression.IsPendingUnlock(hero, ResourceCategory.PendingHeroUnlocks));

        // Goes down the tree: an entry with inner entries is replaced by the heroes found in them,
        // and a leaf gives its hero or nothing. A hero found twice does no harm, as the caller
        // only asks whether all are owned.
        static IEnumerable<string> GetHeroes(IEnumerable<DropChanceEntry> entries) =>
            entries.SelectMany(it => it.Entries is { } inner ? GetHeroes(inner) : it.Reward.IsHeroReward() && it.Reward.Id is { } hero ? [hero] : []);
    }

    /// <returns>False when heroes never become certain.</returns>
    public bool SayWhenAHeroIsCertain(TextLabel label, string summoningPortalId)
    {
        var (entries, mercy) = GetPortalChances(summoningPortalId);
        // Both missing mercy data and a count of zero end here. The label is left untouched, so
        // the caller has to hide it.
        if (mercy is not { rollsLeftForGuaranteedHit: > 0 and var left }) return false;
        // Checked before the count, so that a guaranteed hit reads as "now" and not as "in 1". A
        // first summon takes this branch too, because GetPortalChances marks it as guaranteed.
        if (mercy.isNextRollGuaranteedHit) label.Say(TermOfCertainHit(entries));
        else label.Say(BringsOnlyShards(entries) ? "UI/Portal_ShardsIn" : "UI/Portal_HeroIn", ("AMOUNT", left));
        return true;
    }

    /// <summary>
    /// Used for the label on the confirmation popup and for the tooltip of the first summon, so
    /// that both say the same.
    /// </summary>
    private string TermOfCertainHit(List<DropChanceEntry> entries) => BringsOnlyShards(entries) ? "UI/Portal_ShardsNow" : "UI/Portal_HeroNow";

    /// <summary>Whether it is the first summon. The count of misses and the chances only hold after it.</summary>
    internal static bool IsFirstSummon(DropChanceWithMercyDetails? mercy) => mercy is { isNextRollGuaranteedHit: true, isMercySystemActive: false };

    /// <returns>Whether it is the first summon. Only then an explanation is shown.</returns>
    private bool TellsOfFirstSummon(SceneObject anchor, string summoningPortalId)
    {
        var (entries, mercy) = GetPortalChances(summoningPortalId);
        // Missing mercy data also returns false here, and the callers then find it missing
        // themselves through GetMercySystemData.
        if (!IsFirstSummon(mercy)) return false;
        menus.TooltipManager.ShowDescription(anchor, ArrowPosition.Up, text => text.Show(TermOfCertainHit(entries)));
        return true;
    }

    public void HandleOnMercySystemInfoButtonPressed(SceneObject anchor, string summoningPortalId, DropTablePopupMercyLocaOverrides? overrides)
    {
        // The order matters: TellsOfFirstSummon already shows its tooltip when it returns true,
        // and the rest is then not evaluated. Without mercy data nothing is shown at all.
        if (TellsOfFirstSummon(anchor, summoningPortalId) || GetMercySystemData(summoningPortalId) is not { } mercy) return;
        // A first summon is inactive as well. Were it not sorted out above, it would get the
        // explanation meant for a player who is still collecting misses.
        if (!mercy.IsMercySystemActive)
        {
            menus.TooltipManager.ShowDescription(
                anchor, ArrowPosition.Up, text => KalnLocalization.Ui.DropChancesPopup_MercySystem_Tooltip_NotActive(text, mercy, overrides?.MercySystemTooltipNotActiveKey));
            return;
        }
        DynamicTooltipDefinition rows = new();
        rows.AddDescription(text => KalnLocalization.Ui.DropChancesPopup_MercySystem_Tooltip_Active(text, mercy, overrides?.MercySystemTooltipActiveKey));
        // When the next roll is certain to hit there can be no next miss, so the gain from one is
        // left out.
        if (!mercy.IsHitGuaranteedNextRoll)
            rows.AddDescription(text => KalnLocalization.Ui.DropChancesPopup_MercySystem_Tooltip_Active_NextDrop(
                text, mercy.ChanceOfHitIncreaseFromNextMiss, overrides?.mercySystemTooltipActiveNextDropKey));
        menus.TooltipManager.ShowDynamicTooltip(anchor, ArrowPosition.Up, rows, replaceExistingTooltip: true);
    }

    /// <summary>Explains only the rule for certain heroes, for the portals of events.</summary>
    public void ExplainMercy(SceneObject anchor, string summoningPortalId)
    {
        // Has the same order as the info button: the first summon is explained on its own, and the
        // rule only when it is not the first and mercy data exists.
        if (!TellsOfFirstSummon(anchor, summoningPortalId) && GetMercySystemData(summoningPortalId) is { } mercy)
            menus.TooltipManager.ShowDescription(anchor, ArrowPosition.Up, text => KalnLocalization.Ui.SpecialSummoningPortal_Tooltip_Description(text, mercy));
    }

    /// <returns>Null when heroes never become certain.</returns>
    public MercySystemData? GetMercySystemData(string summoningPortalId)
    {
        if (GetPortalChances(summoningPortalId).Mercy is not { } it) return null;
        // Fractions become percent, so 0.05 becomes 5. If Decimals kept one digit, 3.26 and 1.54
        // would be shown as 3.3 and 1.5, and the difference below would be 1.8, while the exact
        // 1.72 would be shown as 1.7 and not add up.
        var (next, usual) = (it.chanceOfHit * 100, it.chanceOfHitWithoutMercyActive * 100);
        // The difference is computed from the rounded chances, so that the three shown numbers add up.
        var added = double.Parse(Numbers.Decimals(next), Numbers.Format) - double.Parse(Numbers.Decimals(usual), Numbers.Format);
        // The arguments go by position, with several numbers of the same type in a row, so the
        // compiler would not notice two that are swapped. The gain from the next miss is turned
        // into percent here as well.
        return new(
            it.isMercySystemActive, it.mercySystemActivationThreshold, it.totalRollsForGuaranteedHit, it.rollsWithoutHit, next, usual, added, it.chanceOfHitIncreaseFromNextMiss * 100,
            it.isNextRollGuaranteedHit);
    }

    /// <summary>Shows the rewards of both premium lanes of the battle pass side by side.</summary>
    public void ExecuteForBattlePassPremium()
    {
        // Without a visible pass no popup is opened.
        if (menus.Player.BattlePassProgression.GetModelOfCurrentlyVisibleEvent() is not { } pass) return;
        pass.StartLiveEventIfNecessary();
        var (free, premium, extra) = (pass.GetAllRemainingNormalRewards(), pass.GetAllPremiumRewards(), pass.GetAllExtraPremiumRewards());
        var hasExtra = extra.Count > 0;
        // With an extra lane, the left side holds the free and premium rewards and the right side
        // the extra ones. Without it, the left side is the free lane and the right side the
        // premium one.
        List<PossibleReward> left = hasExtra ? [.. free, .. premium] : [.. free], right = hasExtra ? [.. extra] : [.. premium];
        // Rewards that only the more expensive lane has come first, and those of both lanes have the same order.
        var onLeft = left.Select(ContentOf).ToHashSet();
        // False sorts before true, so rewards missing on the left come first. OrderBy is stable,
        // which keeps the former order within both groups.
        right = [.. right.OrderBy(it => onLeft.Contains(ContentOf(it)))];
        // Taken after the right side has been sorted, as the left side is to follow its new order.
        var places = right.Select(ContentOf).ToList();
        // With X, A, B on the right, a left side of B, C, A becomes A, B, C: A has place 1, B has
        // place 2, and C is not found. The -1 for C is turned into the largest number, or it would
        // come first.
        left = [.. left.OrderBy(it => places.IndexOf(ContentOf(it)) is >= 0 and var place ? place : int.MaxValue)];
        // The starter pass has only one lane to buy, which is shown beside the free one.
        List<DropTableContent> contents =
        [
            Track(left, DropTablePopupVisualType.BattlePassPremium, hasExtra ? KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_BattlePass_Premium
                : static label => label.Show("UI/BattlePass_Lane_Normal")),
        ];
        // The right column repeats the left rewards after its own, as its lane includes them. With
        // nothing on the right, only one column is shown.
        if (right.Count > 0)
            contents.Add(Track([.. right, .. left], DropTablePopupVisualType.BattlePassExtraPremium, hasExtra ? KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_BattlePass_ExtraPremium
                : KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_BattlePass_StarterPass));
        Show(new(
            contents, KalnLocalization.Ui.DroptableRewardPopup_Title_UltimateBattlePass,
            hasExtra ? KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_Disclaimer_BattlePass : KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_Disclaimer_BattlePassStarter,
            ShowSideBySide: true));

        // Leaves out the amount, so that 50 and 200 of the same resource count as the same
        // content. The result only decides the order of the rewards, not which of them are listed.
        static int ContentOf(PossibleReward reward) => reward.Reward!.GetHashCodeOfContentIgnoringAmount();

        // Both columns are built in the same way, with the battle pass as their loot source and no
        // mercy state applied.
        DropTableContent Track(List<PossibleReward> rewards, DropTablePopupVisualType type, Action<Localize> headline) =>
            Content(Chances.BuildDropChanceTree(rewards, applyMercyState: false, useProbabilityHandlingForRewardList: false), type, headline) with { OverrideLootSource = LootSource.BattlePass };
    }

    private void Show(DropTablePopupData data) => menus.dropTablePopup.Get()!.Show(data);

    private static DropTableContent Content(List<DropChanceEntry> entries, DropTablePopupVisualType type, Action<Localize> headline)
    {
        // One stacked entry with a fixed drop is enough to mark the whole content.
        // ExecuteForSummoningPortal replaces this mark with its own.
        var stacked = DropChanceCalculator.GetStackedEntries(entries);
        return new(stacked, stacked.Exists(it => it.Entry.HasHardcodedDrops), type, headline);
    }

    private static void ShowBanner(Localize label, DropChanceWithMercyDetails mercy, DropTablePopupMercyLocaOverrides? overrides)
    {
        // An active system only needs the rolls left until the certain hit. An inactive one also
        // names the rolls until it becomes active.
        if (mercy.isMercySystemActive) KalnLocalization.Ui.DropChancesPopup_MercySystem_Banner_Active(label, mercy.rollsLeftForGuaranteedHit, overrides?.MercySystemBannerActiveKey);
        else
            KalnLocalization.Ui.DropChancesPopup_MercySystem_Banner_NotActive(
                label, mercy.rollsLeftForGuaranteedHit, mercy.rollsUntilMercySystemActive, overrides?.MercySystemBannerNotActiveKey);
    }
}

// Chances
public sealed partial class ViewCommandExecutor
{
    public void ShowDropChancesPopup(ChestId chestId, ProductCost? productCost) => new ShowDropChancesPopupCommand(menus).Execute(chestId, productCost);
    /// <summary>
    /// The current tier of the ladder becomes the start index, so that the popup opens on it.
    /// </summary>
    public void ShowDropChancesPopup(IChestTiers chestTiers) => new ShowDropChancesPopupCommand(menus).Execute(chestTiers.Chests, chestTiers.TierIndex);

    public void ShowDropChancesPopup(List<PossibleReward> possibleRewards, string headerText, DropTablePopupVisualType visualType) =>
        new ShowDropChancesPopupCommand(menus).Execute(possibleRewards, headerText, visualType);

    public void ShowDropChancesPopupOfSummoningPortal(string summoningPortalId, string? titleKey, DropTablePopupMercyLocaOverrides? mercyLocaOverrides) =>
        new ShowDropChancesPopupCommand(menus).ExecuteForSummoningPortal(summoningPortalId, titleKey, mercyLocaOverrides);

    public void ShowBattlePassPremiumDropChancesPopup() => new ShowDropChancesPopupCommand(menus).ExecuteForBattlePassPremium();
}
