/*
 * Fills reward and battle tooltips by putting localization terms and their parameters on the
 * Localize labels that the caller passes in. Many rewards have a short overload for title and
 * description and a longer one that calls it and then lets Ui.BattlePreviewPopup_LootTooltip_Title
 * write the source of the loot on an info label. Names of units, items, upgrades and resources
 * come from sibling classes of KalnLocalization, so the work here is mainly choosing the term and
 * the order. Where a parameter is set apart from the term, it is set first, so that it is in place
 * when the term is shown.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    // Names and descriptions of rewards, for existing labels
    public static partial class Tooltips
    {
        /// <summary>
        /// Read by Reward_Stamina for the stamina id "lhe" alone. A null object and a null hero id
        /// have the same effect there: EVENT_HERO is not set.
        /// </summary>
        public sealed class AdditionalStaminaInformation
        {
            /// <summary>The hero of the running linear hero event; null for none.</summary>
            public string? CurrentLinearHeroEventHeroId { get; set; }
        }

        /// <summary>
        /// Each label holds its own parameters, so the rarity is given to both, while the owned
        /// amount goes to the description only.
        /// </summary>
        public static void ResourceBar_ItemAscensionResource(Localize title, Localize description, string rarity, int currentlyOwned)
        {
            title.Show("UI/ResourcesBar_ItemAscension_Tooltip_Title", ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
            description.Show("UI/ResourcesBar_ItemAscension_Tooltip_Description", ("OWNED_AMOUNT", currentlyOwned), ("RARITY", Ui.ColouredRarityNameTerm(rarity)));
        }

        public static void ResourceBar_AbilityTokenResource(Localize title, Localize description, ResourceCategory abilityTokenResourceCategory, string grandAllianceId, int currentlyOwned)
        {
            (string, object?)[] kind = [("RARITY", Ui.ColouredRarityNameTerm(abilityTokenResourceCategory.ToRarity())), ("GRAND_ALLIANCE", Units.GrandAllianceName(grandAllianceId))];
            // The array holds the rarity and the grand alliance, which both labels use, so that
            // title and description name the same token.
            title.Show("UI/ResourcesBar_AbilityToken_Tooltip_Title", kind);
            // The spread copies the two shared parameters into a new array and adds the amount as
            // a third; the array used for the title stays as it was.
            description.Show("UI/ResourcesBar_AbilityToken_Tooltip_Description", [.. kind, ("OWNED_AMOUNT", currentlyOwned)]);
        }

        /// <summary>
        /// Works in two steps: the hero's name goes to both labels if it is needed, then Resources
        /// supplies the terms for the id. For "lhe" without a known hero the first step is skipped,
        /// but the terms are still shown.
        /// </summary>
        public static void Reward_Stamina(Localize title, Localize description, string staminaId, AdditionalStaminaInformation? additionalInfo)
        {
            // The hero is given as a term of the short unit name and not as finished text. It must
            // reach both labels before the Show calls below.
            if (staminaId == "lhe" && additionalInfo?.CurrentLinearHeroEventHeroId is { } hero)
                foreach (var label in (ReadOnlySpan<Localize>)[title, description]) label.SetParameter("EVENT_HERO", Units.UnitShortNameTerm(hero));
            title.Show(Resources.StaminaTitleTerm(staminaId));
            // AMOUNT is fixed at 1, as this method receives no amount; the description speaks of
            // one unit of stamina.
            description.Show(Resources.StaminaDescriptionTerm(staminaId), ("AMOUNT", 1));
        }

        /// <summary>
        /// Leaves title and description to the three-part overload and adds the source of the loot
        /// on the info label, so a change to the stamina texts is needed in one place only.
        /// </summary>
        public static void Reward_Stamina(
            Localize title, Localize description, Localize info, LootSource lootSource, string staminaId, AdditionalStaminaInformation? additionalStaminaInfo, IAdditionalLootSourceData? additionalLootSourceData)
        {
            Reward_Stamina(title, description, staminaId, additionalStaminaInfo);
            Ui.BattlePreviewPopup_LootTooltip_Title(info, lootSource, additionalLootSourceData);
        }

        /// <summary>
        /// The title depends on the unit alone. The description weighs the owned shards against the
        /// costs of progression or unlocking, and both cost lists may be null, which is left to
        /// Loot to handle.
        /// </summary>
        public static void Reward_Shards(
            Localize title, Localize description, string unitId, int currentShards, List<ResourceAmount>? progressionChangeCosts, List<List<ResourceAmount>>? unlockCosts)
        {
            Resources.Shards(title, unitId);
            Loot.OwnedAndNeededShardsDescription(description, unitId, currentShards, progressionChangeCosts, unlockCosts);
        }

        /// <summary>
        /// Same title and description as the overload without a source; lootSource and its
        /// additional data affect the info label only.
        /// </summary>
        public static void Reward_Shards(
            Localize title, Localize description, Localize info, string unitId, int currentShards, List<ResourceAmount>? progressionChangeCosts, List<List<ResourceAmount>>? unlockCosts,
            LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData)
        {
            Reward_Shards(title, description, unitId, currentShards, progressionChangeCosts, unlockCosts);
            Ui.BattlePreviewPopup_LootTooltip_Title(info, lootSource, additionalLootSourceData);
        }

        /// <summary>
        /// Shares its description with the survival screen through Survival.StatBoost. Passing
        /// forReward: true selects the wording for a single boost; false would give the banner text
        /// for the sum of the boosts.
        /// </summary>
        public static void Reward_SurvivalBoost_Stats(Localize title, Localize description, int pctIncrease, IEnumerable<ItemStat> stats)
        {
            title.Show("Loot/survivalBoost_Stats");
            Survival.StatBoost(description, pctIncrease, stats, forReward: true);
        }

        /// <summary>
        /// The four-argument overload writes title and description from the book's id and rarity;
        /// this one adds the source on the info label.
        /// </summary>
        public static void Reward_XpBook(
            Localize title, Localize description, Localize info, string consumableId, XpBookRarity rarity, LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData)
        {
            Reward_XpBook(title, description, consumableId, rarity);
            Ui.BattlePreviewPopup_LootTooltip_Title(info, lootSource, additionalLootSourceData);
        }

        public static void Reward_DropTable(Localize title, string rewardId) => Loot.DropTableName(title, rewardId);

        /// <summary>
        /// Either label may be null and is then skipped without affecting the other, so a tooltip
        /// that lacks a title can still show the source.
        /// </summary>
        public static void Reward_DropTable(Localize? title, Localize? info, string rewardId, LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData)
        {
            if (title != null) Reward_DropTable(title, rewardId);
            if (info != null) Ui.BattlePreviewPopup_LootTooltip_Title(info, lootSource, additionalLootSourceData);
        }

        /// <summary>
        /// The two labels need different data: the title uses only the reward id, the description
        /// only the rarity. A null label is skipped.
        /// </summary>
        public static void Reward_Upgrade(Localize? title, Localize? description, string rewardId, UpgradeRarity upgradeRarity)
        {
            if (title != null) Upgrades.UpgradeName(title, rewardId);
            if (description != null) Upgrades.ColouredRarityNameWithUpgrade(description, upgradeRarity);
        }

        /// <summary>
        /// Returns a definition instead of writing on labels, and takes it unchanged from the
        /// inventory, so an upgrade looks the same as a reward and as an owned item.
        /// </summary>
        public static DynamicTooltipDefinition Reward_Upgrade(IUpgradeModel upgrade) => Inventory_Upgrade(upgrade);

        /// <summary>
        /// Extends the plain definition with a separator and then the source. No label is passed in
        /// here, so the source text is handed over as a callback that captures lootSource and its
        /// data and writes on the label it is given.
        /// </summary>
        public static DynamicTooltipDefinition Reward_Upgrade(IUpgradeModel upgrade, LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData) =>
            Reward_Upgrade(upgrade).AddSeparator().AddInfo(info => Ui.BattlePreviewPopup_LootTooltip_Title(info, lootSource, additionalLootSourceData));

        /// <summary>
        /// The item id decides the title, while rarity and type are combined into the description.
        /// Either label may be null and is then skipped.
        /// </summary>
        public static void Reward_Item(Localize? title, Localize? description, ItemConfigId itemConfigId, ItemRarity itemRarity, ItemType itemType)
        {
            if (title != null) Items.ItemName(title, itemConfigId);
            if (description != null) Items.ColouredRarityNameWithItemType(description, itemRarity, itemType);
        }

        /// <summary>
        /// The rarity goes to the bottom info label. It may be null and is passed on unchecked, so
        /// Units.ColouredRarityName has to deal with that case.
        /// </summary>
        public static void HeroReward(Localize title, Localize description, Localize infoBottom, string unitId, UnitRarity? unitRarity)
        {
            Units.UnitShortName(title, unitId);
            Units.UnitDescription(description, unitId);
            Units.ColouredRarityName(infoBottom, unitRarity);
        }

        /// <summary>
        /// Uses two info labels for different things: the top one for the source of the loot, the
        /// bottom one for the rarity. Swapping them at a call site would still compile, as both
        /// have the same type.
        /// </summary>
        public static void HeroReward(
            Localize title, Localize description, Localize infoTop, Localize infoBottom, string unitId, UnitRarity? unitRarity, LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData)
        {
            HeroReward(title, description, infoBottom, unitId, unitRarity);
            Ui.BattlePreviewPopup_LootTooltip_Title(infoTop, lootSource, additionalLootSourceData);
        }

        /// <summary>Tells that raids also bring points for the hero release event.</summary>
        public static void Reward_ResourceButNotLaurel(Localize infoBottom, ResourceCategory resourceCategory, IAdditionalLootSourceData? additionalLootSourceData)
        {
            // All three conditions must hold: a global resource, a hero release event as the
            // source, and Campaign as its score mode. In any other case the label is not touched,
            // so it keeps the text it had.
            if (resourceCategory == ResourceCategory.Global && additionalLootSourceData is HeroReleaseEventAdditionalLootSourceData score && ScoreModeOf(score) == GameMode.Campaign)
                infoBottom.Show("UI/HeroReleaseEvent_ScorePoints_Campaign_Raid_Tooltip_Description");
        }

        /// <param name="additionalLootSourceData">The source of the reward. For points of a hero release event it decides how they are explained.</param>
        public static void Reward_ResourceButNotLaurel(
            Localize? title, Localize? description, ResourceCategory resourceCategory, string resourceName, int rewardAmount, IAdditionalLootSourceData? additionalLootSourceData, Localize? infoBottom,
            IUnitModel? currentHreUnit)
        {
            // With three arguments this picks the overload that writes the raid note. It comes
            // before the early return below, so the note appears even when there is no description
            // label.
            if (infoBottom != null) Reward_ResourceButNotLaurel(infoBottom, resourceCategory, additionalLootSourceData);
            // Without a hero release unit the faction id is null, because the ?. skips the whole
            // chain after it.
            if (title != null) Resources.ResourceTitle(title, resourceCategory, resourceName, rewardAmount, currentHreUnit?.GetProperties().FactionId);
            // Only the description is left to write from here on. Work on other labels has to stay
            // above this line, or it would be lost when the description is null.
            if (description == null) return;
            // Tests category and source like the raid note, but not the game mode. A score from a
            // mode other than Campaign therefore gets the explanation of its points here, yet no
            // raid note.
            if (resourceCategory == ResourceCategory.Global && additionalLootSourceData is HeroReleaseEventAdditionalLootSourceData score) ScorePoints(score).On(description);
            else Resources.ResourceDescription(description, resourceCategory, resourceName, currentHreUnit);
        }

        /// <summary>
        /// Here info is required and shows the source, while infoBottom is optional and can carry
        /// the raid note.
        /// </summary>
        public static void Reward_ResourceButNotLaurel(
            Localize? title, Localize? description, Localize info, ResourceCategory resourceCategory, string resourceName, int rewardAmount, LootSource lootSource,
            IAdditionalLootSourceData? additionalLootSourceData, Localize? infoBottom, IUnitModel? currentHreUnit)
        {
            Reward_ResourceButNotLaurel(title, description, resourceCategory, resourceName, rewardAmount, additionalLootSourceData, infoBottom, currentHreUnit);
            Ui.BattlePreviewPopup_LootTooltip_Title(info, lootSource, additionalLootSourceData);
        }

        /// <summary>
        /// Title and description are independent; a null label is skipped, and with both null
        /// nothing happens.
        /// </summary>
        public static void PvpStaminaTokens_Info(Localize? title, Localize? description)
        {
            if (title != null) title.Show("UI/PvpStaminaTokens_Tooltip_Headline");
            if (description != null) description.Show("UI/PvpStaminaTokens_Tooltip_Description");
        }

        public static void Token_Regeneration_Info(Localize info, TimeSpan timeUntilStop)
        {
            // Zero and negative times count as ended. One second left still gives the text with
            // TIME_LEFT, while exactly zero gives the closing text, which takes no parameter.
            if (timeUntilStop > TimeSpan.Zero) info.Show("UI/Token_Regeneration_Info", ("TIME_LEFT", TimeStringUtil.GetPrimaryTimeLeft(timeUntilStop)));
            else info.Show("UI/Token_RegenerationTime_Info_End");
        }

        /// <param name="timeMaxed">The time until the tokens are complete; null when they stop growing earlier.</param>
        public static void Token_RegenerationTime_Info(Localize info, TimeSpan regenTime, TimeSpan? timeMaxed)
        {
            // The null case needs a term of its own, because there is no value for TIME_MAXED. A
            // time of zero is not null and still takes the first term.
            if (timeMaxed is { } full) info.Show("UI/Token_RegenerationTime_Info", ("REGEN_TIME", Write(regenTime)), ("TIME_MAXED", Write(full)));
            else info.Show("UI/Token_RegenerationTime_Info_Some", ("REGEN_TIME", Write(regenTime)));

            // Raises negative times to zero before formatting, so a moment that has just passed,
            // such as -5 seconds, is written like zero.
            static string Write(TimeSpan time) => TimeStringUtil.GetPrimaryTimeLeft(time < TimeSpan.Zero ? TimeSpan.Zero : time);
        }

        // Shields and similar effects on units in battle

        public static void UnitInfoHUD_ShieldHealth(Localize title, Localize description, Localize infoTop, int currentShieldHealth, int initialShieldHealth, AbilityType? abilitySource)
        {
            // With an ability as the source the shield carries that ability's name, looked up by
            // the text form of the AbilityType; without one it gets the general shield title.
            title.Show(abilitySource is { } source ? Abilities.GetNameTerm($"{source}") : "UI/Unit_Shield");
            description.Show("UI/Unit_Stat_Description_Shield");
            UnitInfoHUD_HealthDescription(infoTop, currentShieldHealth, initialShieldHealth);
        }

        /// <summary>A shield that comes from the battle's game mode and not from a unit.</summary>
        public static void UnitInfoHud_ShieldHealth_EnvironmentAbility(
            Localize title, Localize description, Localize infoTop, Localize infoBottom, int currentShieldHealth, int initialShieldHealth, AbilityType? abilitySource)
        {
            // Passes null instead of abilitySource on purpose: the title then stays the general
            // one, and the source is named on the bottom label below. With no source that label is
            // left unchanged.
            UnitInfoHUD_ShieldHealth(title, description, infoTop, currentShieldHealth, initialShieldHealth, null);
            if (abilitySource is { } source) infoBottom.Show(ShieldSourceTerm(source));
        }

        /// <summary>
        /// Two environment effects have explanatory texts of their own. The rest fall back to the
        /// ability's name, found in the same way as the title in UnitInfoHUD_ShieldHealth.
        /// </summary>
        private static string ShieldSourceTerm(AbilityType source) => source.TriggeredAbility switch
        {
            TriggeredAbilityType.EnvStartProtection => "UI/BattleStartProtection_Disclaimer_PvP",
            TriggeredAbilityType.EnvCapturePointShield => "UI/SynchPvP_Shield_PvP",
            _ => Abilities.GetNameTerm($"{source}"),
        };

        /// <summary>
        /// Health is written by the same helper as for shields, so both bars describe current and
        /// initial values alike.
        /// </summary>
        public static void UnitInfoHUD_CageHealth(Localize title, Localize description, Localize info, int currentCageHealth, int initialCageHealth, int? remainingTurns)
        {
            title.Show("UI/BattleHUD_Bar_Cage");
            // Set before the term is shown. When the number of turns is unknown the parameter is
            // not set, but the same description term is used.
            if (remainingTurns is { } turns) description.SetParameter("TURNS", $"{turns}");
            description.Show("UI/Unit_Stat_Description_Cage");
            UnitInfoHUD_HealthDescription(info, currentCageHealth, initialCageHealth);
        }
    }
}
