/*
 * Puts texts into tooltip labels and builds whole tooltips row by row. The plain methods set terms
 * on labels they are given, by Show when there are parameters and otherwise by Show or by
 * assigning Term. The builders fill a DynamicTooltipDefinition with titles, separators and rows;
 * most rows take callbacks that write into a label when they are invoked, so the values they need
 * are captured while building. Small private helpers make those callbacks. For unit statistics,
 * stored modifications are first matched by entity id with the effects still on the unit, and the
 * matches become rows.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    // Texts of tooltips
    public static partial class Tooltips
    {
        public static void HeroDetails_CriticalTitle(Localize label) => label.Show("UI/Unit_Critical");
        public static void HeroDetails_BlockTitle(Localize label) => label.Show("UI/Unit_Block");
        public static void HeroDetails_FixedArmorTitle(Localize label) => label.Show("UI/Unit_FixedArmor");
        public static void HeroDetails_FixedArmorDescription(Localize label) => label.Show("UI/Unit_Stat_Description_FixedArmor");
        public static void UnitInfoHUD_HealthTitle(Localize label) => label.Show("UI/Unit_Health");
        public static void HeroDetails_DamageTitle(Localize label) => label.Show("UI/Unit_Damage");
        public static void HeroDetails_DamageDescription(Localize label) => label.Show("UI/Unit_Stat_Description_Damage");
        public static void UnitInfoHUD_WeaponProfilesTitle(Localize label) => label.Show("UI/UnitInfoHUD_WeaponProfilesTitle");

        /// <summary>
        /// Explain derives both terms from the one name by adding _Title and _Description. The
        /// count goes to the description, under a name that differs between currencies, so check
        /// the name used by the text before copying one of these methods.
        /// </summary>
        public static void ResourceBar_Gems(Localize title, Localize description, int owned) =>
            Explain(title, description, "UI/ResourcesBar_Gems_Tooltip", ("GEMS_OWNED", owned));

        public static void ResourceBar_RaidTickets(Localize title, Localize description, int owned) =>
            Explain(title, description, "UI/ResourcesBar_RaidTickets_Tooltip", ("TICKETS_OWNED", owned));

        public static void ResourceBar_GuildCredits(Localize title, Localize description, int owned) =>
            Explain(title, description, "UI/ResourcesBar_GuildCredits_Tooltip", ("OWNED_AMOUNT", owned));

        public static void ResourceBar_UnitResetTokens(Localize title, Localize description, int owned) =>
            Explain(title, description, "UI/ResourcesBar_UnitResetToken_Tooltip", ("OWNED_AMOUNT", owned));

        public static void ResourceBar_ElderShopCurrency(Localize title, Localize description, int owned) =>
            Explain(title, description, "UI/ResourcesBar_ElderShopCurrency_Tooltip", ("OWNED_AMOUNT", owned));

        public static void ResourceBar_GuildWarCurrency(Localize title, Localize description, int owned) =>
            Explain(title, description, "UI/ResourcesBar_GuildWarCurrency_Tooltip", ("OWNED_AMOUNT", owned));

        /// <summary>
        /// The parameter is AMOUNT_OWNED here, with the two words in the other order than
        /// OWNED_AMOUNT in the methods above. The two names are not interchangeable.
        /// </summary>
        public static void ResourceBar_RequisitionOrders(Localize title, Localize description, int owned) =>
            Explain(title, description, "UI/ResourcesBar_RequisitionOrders_Tooltip", ("AMOUNT_OWNED", owned));

        public static void ResourceBar_Dust(Localize title, Localize description, int owned) =>
            Explain(title, description, "UI/ResourcesBar_Dust_Tooltip", ("DUST_OWNED", owned));

        public static void ResourceBar_Gold(Localize title, Localize description, int owned) =>
            Explain(title, description, "UI/ResourcesBar_Gold_Tooltip", ("GOLD_OWNED", owned));

        /// <summary>
        /// These terms end in _Headline and _Description, so Explain, which adds _Title, can't
        /// build them. Both are written out and assigned to Term directly, as neither text gets
        /// parameters.
        /// </summary>
        public static void GuildBossBattleTokens_Info(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/GuildBossBattleTokens_Tooltip_Headline", "UI/GuildBossBattleTokens_Tooltip_Description");
        public static void TreasureBeachStaminaTokens_Info(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/TreasureBeachStaminaTokens_Tooltip_Headline", "UI/TreasureBeachStaminaTokens_Tooltip_Description");
        public static void WavesStaminaTokens_Info(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/WavesStaminaTokens_Tooltip_Headline", "UI/WavesStaminaTokens_Tooltip_Description");
        /// <summary>
        /// The title borrows the name of the resource in the singular. The description has a key
        /// made for tooltips, while Gold below uses the resource's general description.
        /// </summary>
        public static void Dust(Localize title, Localize description) =>
            (title.Term, description.Term) = ("Resources/dust_One", "Resources/dust_Description_Tooltip");
        public static void Gold(Localize title, Localize description) =>
            (title.Term, description.Term) = ("Resources/gold_One", "Resources/gold_Description");
        public static void BattleHUD_Tooltip_AbilityUsed_Description(Localize label) => label.Show("UI/BattleHUD_Tooltip_AbilityUsed_Description");
        public static void BattleHUD_Tooltip_AbilityDisabledByConfigModification_Description(Localize label) => label.Show("UI/BattleHUD_Tooltip_AbilityDisabledByConfigModification_Description");
        public static void BattleHUD_Tooltip_Trait_Title(Localize label) => label.Show("UI/BattleHUD_Tooltip_Trait_Title");
        public static void BattleHUD_Tooltip_UnitEffect_Title(Localize label) => label.Show("UI/BattleHUD_Tooltip_UnitEffect_Title");
        public static void HeroDetails_XpBar(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/UnitXp_Tooltip_Title", "UI/UnitXp_Tooltip_Description");
        public static void HeroDetails_Power(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/HeroDetailsScreen_Power_Tooltip_Title", "UI/HeroDetailsScreen_Power_Tooltip_Description");
        public static void HeroDetails_Rarity(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/HeroDetailsScreen_Rarity_Tooltip_Title", "UI/HeroDetailsScreen_Rarity_Tooltip_Description");
        public static void ItemEquipment_EmptySlot(Localize label) => label.Show("UI/ItemEquipmentPopup_EmptyState_Tooltip");
        public static void ItemEquipment_EquippedSlot(Localize label) => label.Show("UI/ItemEquipmentPopup_EquippedItemState_Tooltip");
        public static void ItemEquipment_NeedsShield(Localize label) => label.Show("UI/ItemEquipmentPopup_ShieldNeeded_Tooltip");
        public static void ItemEquipment_NeedsWeapon(Localize label) => label.Show("UI/ItemEquipmentPopup_WeaponNeeded_Tooltip");
        public static void ItemBurning(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/ItemBurning_Tooltip_Headline", "UI/ItemBurning_Tooltip_Body");
        public static void ItemUpgrade(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/ItemUpgradePopup_ItemUpgrade_Tooltip_Headline", "UI/ItemUpgradePopup_ItemUpgrade_Tooltip_Body");
        public static void ItemAscension(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/ItemUpgradePopup_ItemAscension_Tooltip_Headline", "UI/ItemUpgradePopup_ItemAscension_Tooltip_Body");
        public static void GuildBoss_Tooltip_DamageDealt_Title(Localize label) => label.Show("UI/GuildBoss_Tooltip_DamageDealt_Title");
        public static void Campaign_EndOfContent(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/CampaignScreen_EndOfContent_Title", "UI/CampaignScreen_EndOfContent_Description");
        public static void Campaign_LockedLevel(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/CampaignScreen_LockedLevel_Title", "UI/CampaignScreen_LockedLevel_Description");
        public static void Campaign_TutorialLevel(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/CampaignScreen_TutorialLevel_Title", "UI/CampaignScreen_TutorialLevel_Description");
        public static void BattlePreviewPopup_EnemyPower(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/BattlePreviewPopup_EnemyPower_TooltipTitle", "UI/BattlePreviewPopup_EnemyPower_TooltipDescription");
        public static void BattlePreviewPopup_Difficulty(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/BattlePreviewPopup_Difficulty_TooltipTitle", "UI/BattlePreviewPopup_Difficulty_TooltipDescription");
        public static void DeploymentHud_TotalEnemyPower(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/DeploymentHud_TotalEnemyPower_TooltipTitle", "UI/DeploymentHud_TotalEnemyPower_TooltipDescription");
        public static void DeploymentHud_TotalPlayerPower(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/DeploymentHud_TotalPlayerPower_TooltipTitle", "UI/DeploymentHud_TotalPlayerPower_TooltipDescription");
        public static void EmptyMachineOfWar(Localize title, Localize description) => (title.Term, description.Term) = ("UI/MoW_Empty_Tooltip_Title", "UI/MoW_Empty_Tooltip_Description");
        public static void NoMachineOfWar(Localize title, Localize description) => (title.Term, description.Term) = ("UI/MoW_None_Tooltip_Title", "UI/MoW_None_Tooltip_Description");
        public static void BattlePreviewPopup_DeployableHeroes(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/BattlePreviewPopup_DeployableHeroes_TooltipTitle", "UI/BattlePreviewPopup_DeployableHeroes_TooltipDescription");
        public static void ComingSoon(Localize label) => label.Show("UI/ComingSoon");
        public static void PvpBattlePreviewPopup_Info(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/pvp_BattlePreviewPopup_InfoTooltip_Title", "UI/pvp_BattlePreviewPopup_InfoTooltip_Description");
        public static void GuildBossBattleBriefingPopup_Info(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/GuildBossBattleBriefingPopup_Info_Tooltip_Headline", "UI/GuildBossBattleBriefingPopup_Info_Tooltip_Description");
        public static void GuildBossSupportingBattleBriefingPopup_Info(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/GuildBossSupportingBattleBriefingPopup_Info_Tooltip_Headline", "UI/GuildBossSupportingBattleBriefingPopup_Info_Tooltip_Description");
        public static void PvpHallOfFameInfo(Localize label) => label.Show("UI/PvP_HallOfFamePopup_Info_Tooltip");
        /// <summary>
        /// The title is the one of the game mode screen, so a change to that text also changes this
        /// tooltip. TreasureBeach_Description and Waves_Description borrow their titles in the same
        /// way.
        /// </summary>
        public static void PvpScreenInfo(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/GameMode_Screen_Pvp_Title", "UI/PVP_Screen_Info");
        public static void PvpCollectedAllTierRewards(Localize label) => label.Show("UI/PVP_CollectedAllTierRewardsTooltip");
        public static void PowerLevelUpSequenceScreenTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/PowerLevelUpSequenceScreen_Tooltip_Title", "UI/PowerLevelUpSequenceScreen_Tooltip_Description");
        public static void TreasureBeach_Description(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/GameMode_Screen_TreasureBeach_Title", "UI/TreasureBeach_Description");
        public static void TreasureBeach_Tooltip_BattlePreview(Localize label) => label.Show("UI/TreasureBeach_Tooltip_BattlePreview");
        /// <summary>
        /// The name of this method and the next two is general, but their keys belong to the waves
        /// game mode. Using them for another mode would show the texts written for waves.
        /// </summary>
        public static void BattlePreviewPopup_Ingame_FightingUnitsTitle(Localize label) => label.Show("UI/WavesGameMode_BattlePreviewPopup_Ingame_Tooltip_FightingUnitsTitle");
        public static void BattlePreviewPopup_Ingame_RemainingUnitsTitle(Localize label) => label.Show("UI/WavesGameMode_BattlePreviewPopup_Ingame_Tooltip_RemainingUnitsTitle");
        public static void BattlePreviewPopup_Ingame_DefeatedUnitsTitle(Localize label) => label.Show("UI/WavesGameMode_BattlePreviewPopup_Ingame_Tooltip_DefeatedUnitsTitle");
        public static void PvP_RatingPoints(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/PvP_Tooltip_RatingPoints_Title", "UI/PvP_Tooltip_RatingPoints_Description");
        public static void PvP_Position(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/PvP_Tooltip_Position_Title", "UI/PvP_Tooltip_Position_Description");
        public static void PvP_LifetimeTrophies(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/PvP_Tooltip_LifetimeTrophies_Title", "UI/PvP_Tooltip_LifetimeTrophies_Description");
        public static void TreasureBeach_ProgressBar_Tooltip_Text(Localize label) => label.Show("UI/TreasureBeach_ProgressBar_Tooltip_Text");
        public static void LinearHeroEvent_BES_Progressbar(Localize label) => label.Show("UI/LinearHeroEvent_BES_Progressbar");
        public static void HonorYourHeroes_Info(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/HonorYourHeroes_InfoTooltip_Title", "UI/HonorYourHeroes_InfoTooltip_Description");
        public static void SyncPvp_BPP_TimeBank(Localize label) => label.Show("UI/SyncPvp_BPP_Tooltip_timebank");
        public static void SyncPvp_BPP_TurnTime(Localize label) => label.Show("UI/SyncPvp_BPP_Tooltip_timePerTurn");
        public static void SyncPvp_BPP_Points(Localize label) => label.Show("UI/SyncPvp_BPP_Tooltip_points");
        public static void Campaign_Boss3d_TopInfo(Localize label) => label.Show("UI/CampaignScreen_Boss3dTooltip_InfoTop");
        public static void Campaign_Boss3d_BottomInfo(Localize label) => label.Show("UI/CampaignScreen_Boss3dTooltip_BottomInfo");
        public static void Campaign_StarChestCompleted(Localize label) => label.Show("UI/CampaignScreen_Tooltip_StarChestCompleted");
        public static void Campaign_StarChestReady(Localize label) => label.Show("UI/CampaignScreen_Tooltip_StarChestReady");
        public static void Campaign_StarChestNotCompleted(Localize label) => label.Show("UI/CampaignScreen_Tooltip_StarChestUncompleted");
        public static void CampaignCharacterOffer_OfferContent_Title(Localize label) => label.Show("Offers/CampaignCharacterOffer_OfferContent_Title");
        public static void CampaignCharacterOffer_AlreadyInCollection_Title(Localize label) => label.Show("Offers/CampaignCharacterOffer_AlreadyInCollection_Title");
        public static void CampaignCharacterOffer_CheaperPrizeTitle(Localize label) => label.Show("Offers/CampaignCharacterOffer_CheaperPrizeTitle");
        public static void SyncPvp_Unranked_Tooltip_Info(Localize label) => label.Show("UI/SyncPvp_Unranked_Tooltip_Info");
        public static void CurrentlyNeededBy(Localize label) => label.Show("UI/RewardTooltip_CurrentlyNeededBy");
        /// <summary>
        /// The chance comes before the damage here, whereas HeroDetails_BlockDescription and
        /// HeroDetails_AdditionalBlockDescription take the damage first. As both are int, the
        /// compiler accepts swapped arguments, so check the order at the call.
        /// </summary>
        public static void HeroDetails_CompositeEffectExtraBlockChanceEntry(Localize info, int blockChance, int blockDamage) =>
            info.Show("UnitEffects/GenericBuff_Entry_Description_Block", ("BLOCK_CHANCE", blockChance), ("BLOCK_DAMAGE", blockDamage));

        /// <summary>
        /// The title is the same for every type of armor; the description depends on armorType,
        /// whose term comes from Ui.ArmorDescriptionTerm.
        /// </summary>
        public static void HeroDetails_Armor(Localize title, Localize description, DamageType armorType)
        {
            title.Show("UnitDetails/Stat_armor_name");
            description.Show(Ui.ArmorDescriptionTerm(armorType));
        }

        /// <summary>
        /// The _Multiple texts here and for blocking get just a number and no chance or damage,
        /// unlike the descriptions for a single source, which get both.
        /// </summary>
        public static void HeroDetails_CriticalDescription_Multiple(Localize description, int amount) =>
            description.Show("UI/Unit_Stat_Description_Critical_Multiple", ("AMOUNT", amount));
        public static void HeroDetails_BlockDescription_Multiple(Localize description, int amount) =>
            description.Show("UI/Unit_Stat_Description_Block_Multiple", ("AMOUNT", amount));
        /// <summary>
        /// Damage comes first in the parameter list, although the chance is the first value handed
        /// to the text. The named parameters make the order within Show irrelevant, but not the
        /// order in a call to this method.
        /// </summary>
        public static void HeroDetails_BlockDescription(Localize description, int blockDmg, int blockChance) =>
            description.Show("UI/Unit_Stat_Description_Block", ("BLOCK_CHANCE", blockChance), ("BLOCK_DAMAGE", blockDmg));
        /// <summary>
        /// Uses the general text for a current value out of a maximum. The initial health takes the
        /// place of the maximum, so health of 40 from an initial 100 gives CURRENT_STAT 40 and
        /// MAX_STAT 100.
        /// </summary>
        public static void UnitInfoHUD_HealthDescription(Localize label, int currentHealth, int initialHealth) =>
            label.Show("UI/BattleHUD_Tooltip_Stat_Info", ("CURRENT_STAT", currentHealth), ("MAX_STAT", initialHealth));
        public static void WeaponProfile_Damage(Localize label, int damage) => label.Show("UI/WeaponProfile_Damage", ("DAMAGE", damage));
        public static void WeaponProfile_PiercingDamage(Localize label, int piercingRatio) =>
            label.Show("UI/WeaponProfile_PiercingDamage", ("PIERCING_CHANCE", piercingRatio));

        public static void ResourceBar_Stamina(Localize title, Localize description, int currentStamina, int maxStamina) =>
            Explain(title, description, "UI/ResourcesBar_Stamina_Tooltip", ("CURRENT", currentStamina), ("MAX", maxStamina));

        /// <summary>
        /// Ammunition has no title label here. The owned amount and the maximum are two separate
        /// texts for two labels, so a caller that wants both must also call
        /// ResourceBar_MachinesOfWarAmmo_MaxInfo.
        /// </summary>
        public static void ResourceBar_MachinesOfWarAmmo(Localize label, int currentAmmoAmount) =>
            label.Show("UI/ResourcesBar_MachinesOfWarAmmo_Tooltip_Description", ("OWNED_AMOUNT", currentAmmoAmount));
        public static void ResourceBar_MachinesOfWarAmmo_MaxInfo(Localize label, int maxAmmoAmount) =>
            label.Show("UI/ResourcesBar_MachinesOfWarAmmo_Tooltip_Description_MaxAmmo", ("MAX_AMOUNT", maxAmmoAmount));

        /// <summary>
        /// Either label can be null and is then skipped, so a view with just a title or just a
        /// description can use this too. The rarity takes the place of a description.
        /// </summary>
        public static void Reward_XpBook(Localize? title, Localize? description, string consumableId, XpBookRarity rarity)
        {
            if (title != null) Consumables.ConsumableName(title, consumableId);
            if (description != null) Consumables.ColouredRarityName(description, rarity);
        }

        public static void XpReward(Localize title, Localize description, string rewardId)
        {
            title.Show(Resources.XpTitleTerm(rewardId));
            description.Show(Resources.XpDescriptionTerm(rewardId));
        }

        /// <summary>
        /// The title names the slot itself, and the required rarity appears in the description. The
        /// rarity is passed as a term and not as translated text.
        /// </summary>
        public static void HeroDetails_LockedItemSlot(Localize title, Localize description, ItemType itemSlotId, UnitRarity requiredRarity)
        {
            title.Show(Ui.ItemSlotNameTerm(itemSlotId));
            description.Show("UI/HeroDetailsScreen_LockedItem_Tooltip_Description", ("REQUIRED_RARITY", Units.ColouredRarityNameTerm(requiredRarity)));
        }

        public static void HeroDetails_Stars(Localize title, Localize description, string unitId, bool hasAll = false)
        {
            // The ordinary description is written first in every case, and the final one then
            // replaces it when hasAll is true. The order matters: Explain would overwrite the
            // final text if it ran second. The title stays the same in both cases.
            Explain(title, description, "UI/HeroDetailsScreen_Stars_Tooltip", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
            if (hasAll) description.Show("UI/HeroProgressionInfoPopup_Final");
        }

        public static void HeroDetails_Rank(Localize title, Localize description, string unitId, int unitRank, bool isReady = false)
        {
            title.Show(Units.RankNameTerm(unitRank));
            // The name of the unit is passed to both texts, so the choice of the key is the only
            // thing that isReady changes. The rank itself appears in the title.
            description.Show(isReady ? "UI/HeroDetailsScreen_Rank_Tooltip_Ready" : "UI/HeroDetailsScreen_Rank_Tooltip_Description", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        }

        /// <summary>
        /// The name depends on the ability as well as on the effect, so pass the source ability
        /// when it is known; null is accepted when it isn't.
        /// </summary>
        public static void UnitEffectTitle(Localize title, EffectType unitEffect, AbilityType? sourceAbility) =>
            title.Show(UnitEffects.NameTerm(unitEffect, sourceAbility));
        /// <summary>
        /// Takes the name of the effect as a string, unlike the title above, which takes the enum
        /// value and the ability.
        /// </summary>
        public static void UnitEffectTooltip(Localize tooltip, string unitEffectName) => tooltip.Show(UnitEffects.TooltipTerm(unitEffectName));
        public static void UnitViewEffectTitle(Localize title, ViewEffectType viewEffectType) => title.Show(ViewEffects.NameTerm(viewEffectType));

        public static void CampaignTokens(Localize title, Localize description, int amountOfTriesPerDay) =>
            Explain(title, description, "UI/CampaignBattleToken_Tooltip", ("TRIES", amountOfTriesPerDay));

        public static void Campaign_Headline(Localize title, Localize description, string factionId)
        {
            title.Show(Units.FactionNameTerm(factionId));
            description.Show(Units.FactionDescriptionTerm(factionId));
        }

        public static void PlayerAvatar_Unavailable(Localize title, int campaignLevel) =>
            title.Show("UI/PlayerProfilePopup_ChooseAvatar_Unavailable_Tooltip", ("CAMPAIGN_LEVEL", campaignLevel));
        /// <summary>
        /// Despite its name this also covers the unlocked case: the flag switches between two
        /// texts, and both get the short name of the unit.
        /// </summary>
        public static void PlayerAvatar_Locked_ByUnit(Localize title, string unitId, bool unlocked) =>
            title.Show(unlocked ? "UI/PlayerProfilePopup_ChooseAvatar_Unlocked_Tooltip_ByUnit" : "UI/PlayerProfilePopup_ChooseAvatar_Locked_Tooltip_ByUnit", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));

        /// <param name="source">The event or season that brings or has brought the picture.</param>
        public static void PlayerAvatar_Locked_ByReward(Localize title, string source, AvatarRewardSourceStatus sourceStatus, string avatarId)
        {
            // The word for the status goes into both specific keys below, before the source in the
            // first and after the avatar in the second.
            var status = SourceName(sourceStatus);
            // The terms run from the most specific to the most general: one for the source, one
            // for the avatar, and a general text. The avatar key drops the last three characters
            // of the id, so hero_01 gives hero, and pictures that differ just in such an ending
            // share a text. The id must have at least three characters, as the slice is evaluated
            // before the call, even if the first term exists.
            title.SetTermWithFallback(
                $"UI/PlayerProfilePopup_ChooseAvatar_Locked_Tooltip_BySource_{status}_{source}", $"Avatars/PlayerProfilePopup_ChooseAvatar_Locked_Tooltip_{avatarId[..^3]}_{status}",
                "UI/LootLocation_RequisitionNotDroppedFlyout");
        }

        /// <param name="nextLevelMinPower">The power for the next level; negative at the highest level.</param>
        public static void PlayerProfile_Info(Localize title, Localize description, int chestTier, Level currentPowerLevel, int nextLevelMinPower)
        {
            title.Show("UI/PlayerProfilePopup_InfoTooltip_Title");
            // The tier counts from 0 and is shown from 1, so tier 0 reads as 1. With a
            // nextLevelMinPower of -1 the text for the highest level is chosen; the negative
            // number is still passed as POWER_REQUIRED, so that text should not print it.
            description.Show(
                nextLevelMinPower < 0 ? "UI/PlayerProfilePopup_InfoTooltip_Description_Highest" : "UI/PlayerProfilePopup_InfoTooltip_Description",
                ("CURRENT_CHEST_TIER", chestTier + 1), ("CURRENT_POWER_LEVEL", currentPowerLevel), ("POWER_REQUIRED", nextLevelMinPower));
        }

        public static void HeroReleaseEvent_Info(Localize title, Localize description, string factionId)
        {
            // The title is the name of the event for this faction, written by the helper of the
            // release screen. The description is the same for every faction.
            HeroReleaseScreenLoca.Name(title, factionId);
            description.Show("UI/HeroReleaseEvent_ShortDescription");
        }

        /// <summary>
        /// The alliance is passed as a term and the power as a number.
        /// CharacterRestriction_Addendum_Alliance below is the variant without a demand for power.
        /// </summary>
        public static void BattlePreviewPopup_Waves_TooltipAddendum(Localize label, string grandAllianceId, int power) =>
            label.Show("UI/CharacterRestrictions_Tooltip_Addendum_Onslaught", ("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(grandAllianceId)), ("POWER", power));
        public static void CharacterRestriction_Addendum_Alliance(Localize label, string grandAllianceId) =>
            label.Show("UI/CharacterRestrictions_Tooltip_Addendum_Alliance", ("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(grandAllianceId)));
        /// <summary>
        /// The id of the boss is used as a unit id, so title and description are the ordinary short
        /// name and description of that unit.
        /// </summary>
        public static void Campaign_Boss3d_Title(Localize label, string bossId) => Units.UnitShortName(label, bossId);
        public static void Campaign_Boss3d_Description(Localize label, string bossId) => Units.UnitDescription(label, bossId);
        /// <summary>
        /// For callers that need a string instead of a label. It reads the same term as the
        /// overload that takes a Localize, so both show the same text.
        /// </summary>
        public static string CampaignCharacterOffer_AlreadyInCollection_Title() => HudTexts.Get("Offers/CampaignCharacterOffer_AlreadyInCollection_Title");
        /// <summary>
        /// The parameter is called NAME here, while most other texts about a unit call it
        /// UNIT_NAME.
        /// </summary>
        public static void ItemEquipment_AlreadyEquippedByOtherUnit(Localize label, string unitId) =>
            label.Show("UI/ItemEquipmentPopup_Tooltip_ItemAlreadyEquippedByOtherUnit", ("NAME", Units.UnitShortNameTerm(unitId)));
        /// <summary>
        /// The id of the frame is part of the key, so a new frame needs an entry
        /// Avatars/&lt;id&gt;_Description in the translations.
        /// </summary>
        public static void PlayerAvatarFrame_Unavailable(Localize label, string frameId) => label.Show($"Avatars/{frameId}_Description");

        public static void Waves_Description(Localize title, Localize description)
        {
            title.Show("UI/GameMode_Screen_Waves_Title");
            description.Show("UI/WavesGameMode_Description");
        }

        /// <summary>
        /// The number of rounds goes into the description; the title is fixed. The two keys end in
        /// _TooltipTitle and _TooltipDescription, so Explain doesn't fit.
        /// </summary>
        public static void LightningVictory(Localize title, Localize description, int rounds)
        {
            title.Show("UI/BattlePreviewPopup_LightningVictory_TooltipTitle");
            description.Show("UI/BattlePreviewPopup_LightningVictory_TooltipDescription", ("ROUNDS", rounds));
        }

        /// <summary>
        /// Shared beginning of the campaign event keys. It ends with an underscore, so the rest of
        /// a key follows directly.
        /// </summary>
        private const string Campaign = "CampaignEvents/Ce_";

        /// <param name="bonusOfferTitleTerm">The name of the offer that the player has bought; null for a bonus without an offer.</param>
        public static DynamicTooltipDefinition CampaignEventBattleEndBonusOffer(string? bonusOfferTitleTerm, int bonusProgressAmount, int totalPointsGained)
        {
            // The two amounts are captured by the callback and written when the description is
            // filled. AMOUNT is the bonus alone and AMOUNT_FULL the total.
            var rows = Begin(Campaign + "BES_Tooltip_Info_BonusOffer_header")
                .AddDescription(text => text.Show(Campaign + "BES_Tooltip_Info_BonusOffer_description", ("AMOUNT", bonusProgressAmount), ("AMOUNT_FULL", totalPointsGained)));
            // The source of the bonus is an extra section below a separator. Without a title, null
            // or empty, the definition goes back as built so far, which avoids a separator with
            // nothing after it.
            return string.IsNullOrEmpty(bonusOfferTitleTerm) ? rows : rows.AddSeparator().AddInfo(text => CampaignEvent.BattlEndScreen_BonusOfferSource(text, bonusOfferTitleTerm));
        }

        /// <summary>Lists the sources of the points. The bonus of an offer has a tooltip of its own.</summary>
        public static DynamicTooltipDefinition CampaignEventScoreBreakdown(CampaignEventBattleScoreBreakdown scoreBreakdown)
        {
            // The general keys of this tooltip start with this. The rows for the lightning victory
            // and the mastery medal use Campaign instead, because their texts are kept under other
            // names.
            const string Breakdown = Campaign + "BES_Tooltip_ScoreBreakdown_";
            var rows = Begin(Breakdown + "Header");
            // Mastery 0 and 1 both give bronze, 2 gives silver and anything higher gives gold. The
            // medal just selects the name in the mastery row, and that row is left out if it
            // brought no points.
            var medal = scoreBreakdown.masteryReached switch { <= 1 => Medal.Bronze, 2 => Medal.Silver, _ => Medal.Gold };
            // The order of this list is the order of the rows, and entries without points are
            // skipped: with 50 for the victory, 0 for lightning, 10 for stars and 0 for mastery,
            // two rows appear. Every name gets the number of stars as AMOUNT, and every score its
            // points under the same parameter name. The loop variables are new in each round, so
            // each callback keeps its own term and points.
            foreach (var (term, points) in (ReadOnlySpan<(string, int)>)
                [
                    (Breakdown + "Name_GeneralVictory", scoreBreakdown.@base), (Campaign + "BPP_Tooltip_LV_Header", scoreBreakdown.lightningVictory),
                    (Breakdown + "Name_Medal", scoreBreakdown.pointsFromStars), ($"{Campaign}MilestoneReward_{medal}_StyledName", scoreBreakdown.pointsFromMastery),
                ])
                if (points > 0) rows.Add(Pair(text => text.Show(term, ("AMOUNT", scoreBreakdown.starsReached)), text => text.Show(Breakdown + "Score", ("AMOUNT", points))));
            // The sum leaves out the bonus because no row above lists it. Including it would make
            // the total differ from the rows as soon as there is a bonus.
            return rows.AddSeparator().Add(Pair(Term(Breakdown + "Summary"), text => text.Show(Breakdown + "Combined", ("AMOUNT", scoreBreakdown.Sum(excludeBonus: true)))));
        }

        /// <summary>
        /// Beginning of the legendary event keys, again ending with an underscore.
        /// </summary>
        private const string Leg = "UI/LegendaryEvent_Tooltip_";
        /// <summary>
        /// The common start of a tooltip: a title from a fixed term and a line below it. Builders
        /// whose title needs a value or a method of its own, such as LegendaryEventWaveBreakdown,
        /// do these two steps themselves.
        /// </summary>
        private static DynamicTooltipDefinition Begin(string title) => new DynamicTooltipDefinition().AddTitle(title).AddSeparator();
        /// <summary>
        /// Makes a row with one text at the left edge and one at the right. isContent selects the
        /// Content variant of the component instead of the Text variant.
        /// </summary>
        private static DynamicTooltipTitleLeftAndRight Sides(Action<Localize> left, Action<Localize> right, bool isContent) => new(
            left, right, Align.MiddleLeft, Align.MiddleRight, isContent ? DynamicTooltipTitleLeftAndRight.ComponentVariant.Content : DynamicTooltipTitleLeftAndRight.ComponentVariant.Text);
        /// <summary>
        /// Wraps a fixed term in a callback, so that it can stand wherever a row expects a method
        /// that writes into a label. Nothing is shown until the callback runs.
        /// </summary>
        private static Action<Localize> Term(string term) => label => label.Show(term);
        /// <summary>
        /// Binds a number of kill points to a callback. The number is fixed when this is called,
        /// not when the label is filled. Points below does the same for score points, which
        /// LegendaryEvent formats with another text, so the two should not be mixed up.
        /// </summary>
        private static Action<Localize> Kills(int points, bool addition = false) => label => LegendaryEvent.Tooltip_Number_Killscore(label, points, addition);
        private static Action<Localize> Points(int points, bool addition = false) => label => LegendaryEvent.Tooltip_ScorePoints(label, points, addition);

        /// <summary>Lists the points for each kind of enemy in a wave.</summary>
        public static DynamicTooltipDefinition LegendaryEventWaveBreakdown(WaveState waveState)
        {
            // The index counts from 0, so the first wave appears as 1. The title needs this
            // number, which is why Begin, with its fixed term, isn't used. The heading row above
            // the enemies uses the Text variant.
            var rows = new DynamicTooltipDefinition().AddTitle(title => LegendaryEvent.Tooltip_Breakdown_Label_Wave(title, waveState.Index + 1)).AddSeparator().AddInfo(Leg + "Breakdown_Label_Kills")
                .Add(Sides(Term(Leg + "WafeBreakDown_label"), Term(Leg + "Breakdown_Label_Points"), isContent: false));
            // There is one row for each entry, not for each single enemy: the entry's largest
            // amount and the points per unit share the right side. These values are read when the
            // label is filled, as the callback holds the entry itself.
            foreach (var enemy in waveState.Enemies)
                rows.Add(Sides(Term(Units.UnitShortNameTerm(enemy.Unit.Id)), label => LegendaryEvent.Tooltip_Number_EnemyKillscore(label, enemy.MaxAmount, enemy.PointsPerUnit), isContent: true));
            // The total comes from the wave and isn't added up from the rows. It is calculated
            // here, while the tooltip is built, because it is an argument of Kills and not part of
            // a callback.
            return rows.AddSeparator().Add(Sides(Term(Leg + "Breakdown_Label_TotalAchievable"), Kills(waveState.GetTotalEnemyPoints()), isContent: false));
        }

        /// <summary>
        /// The three numbers are independent arguments and are not checked against each other. The
        /// caller must make sure that the remaining points fit the accumulated and the maximum
        /// points shown above them.
        /// </summary>
        public static DynamicTooltipDefinition LegendaryEventRemainingScorePoints(int scorePoints, int maxScorePoints, int remainingScorePoints) => Begin(Leg + "RemainingPoints_Title")
            .Add(new DynamicTooltipAccumulatedMaximum(Term(Leg + "RemainingPoints_label_accumulated"), Points(scorePoints), Term(Leg + "RemainingPoints_label_maximum"), Points(maxScorePoints)))
            .AddInfo(Leg + "RemainingPoints_explanation").AddSeparator().AddInfo(label => LegendaryEvent.Tooltip_RemainingPoints_addendum(label, remainingScorePoints));

        /// <summary>
        /// The columns are the new score, the old score and the difference. A new score appears as
        /// a number if it beats the old one: old 120 and new 150 gives 150, while old 120 and new
        /// 90 gives a dash, as does a tie. The difference is shown as passed in and isn't
        /// calculated here, so the caller has to supply one that fits. The last argument of the
        /// three-column row is false for headings and true for values, as in the table of
        /// LegendaryEventKillScore.
        /// </summary>
        public static DynamicTooltipDefinition LegendaryEventHighScoreDiff(int killPointsOld, int killPointsNew, int killPointsDiff, int scorePointsAddition) => Begin(Leg + "Highscore_Title_Explanation")
            .Add(new DynamicTooltipLeftMiddleRight(Term(Leg + "Highscore_label_new"), Term(Leg + "Highscore_label_old"), Term(Leg + "Highscore_label_dif"), false))
            .Add(new DynamicTooltipLeftMiddleRight(killPointsNew > killPointsOld ? Kills(killPointsNew) : label => label.SetRawText("-"), Kills(killPointsOld), Kills(killPointsDiff, addition: true), true))
            .AddInfo(Leg + "Highscore_explanation_asteriks").AddSeparator().Add(Sides(Term(Leg + "breakdown_TotalPoints"), Points(scorePointsAddition, addition: true), isContent: true));

        public static DynamicTooltipDefinition LegendaryEventKillScore(IEnumerable<WaveState> waveStates, int totalKillPoints, int scorePointsEarned, int remainingEarnableScorePoints)
        {
            // The heading row names the columns wave, kills and points, in the order in which the
            // loop below fills them.
            var rows = Begin(Leg + "Killscore_Title_explanation")
                .Add(new DynamicTooltipLeftMiddleRight(Term(Leg + "Killscore_label_wave"), Term(Leg + "Killscore_label_kills"), Term(Leg + "Killscore_label_points"), false));
            foreach (var wave in waveStates)
            {
                // Reads the wave once, while the tooltip is built, so the callbacks show the state
                // of that moment even if the battle goes on. The index is raised by one because
                // waves are numbered from 1 for the player.
                var (number, points, most) = (wave.Index + 1, wave.GetCurrentPoints(), wave.GetTotalEnemyPoints());
                // The current points appear twice on purpose: in the middle out of the most that
                // the wave can bring, and alone on the right. With 30 of 80 points in the first
                // wave the callbacks get 1, then 30 and 80, then 30.
                rows.Add(new DynamicTooltipLeftMiddleRight(label => label.SetRawText(number), label => Ui.AmountMaxAmount(label, points, most), Kills(points), true));
            }
            // These totals are arguments and not sums of the rows above, so they must describe the
            // same waves. The first is in kill points, the other two in score points, hence Kills
            // and Points.
            return rows.AddSeparator().Add(Sides(Term(Leg + "breakdown_total_killpoints"), Kills(totalKillPoints), isContent: true))
                .Add(Sides(Term(Leg + "breakdown_score_points_earned"), Points(scorePointsEarned, addition: true), isContent: true))
                .Add(Sides(Term(Leg + "breakdown_remaining_earnable_score_points"), Points(remainingEarnableScorePoints), isContent: true));
        }

        /// <summary>
        /// This overload has the same title but explains the score in words instead of listing
        /// waves. The remaining kill points go into the note below the separator.
        /// </summary>
        public static DynamicTooltipDefinition LegendaryEventKillScore(int killPointsLeft) => Begin(Leg + "Killscore_Title_explanation")
            .AddInfo(Leg + "Killscore_explanation").AddSeparator().AddInfo(label => label.Show(Leg + "Killscore_Asteriks", ("AMOUNT", killPointsLeft)));

        public static DynamicTooltipDefinition LegendaryEventObjectiveScorePoints(List<LegendaryEventObjective> objectives, int totalEarnedPoints)
        {
            var rows = Begin(Leg + "Objectives_Title").AddInfo(Leg + "Objectives_Asteriks");
            // The row gets the objective twice: through the callback, which chooses the name by
            // whether it is completed, and as the object itself for the rest of the row.
            foreach (var it in objectives) rows.Add(new DynamicTooltipLegendaryEventObjective(label => LegendaryEvent.BattleObjective_Name(label, it.Objective, it.IsCompleted), it));
            // The total is marked as an addition if it is above zero. A total of 0 is passed as a
            // plain number.
            return rows.AddSeparator().Add(Sides(Term(Leg + "label_TotalPoints"), Points(totalEarnedPoints, addition: totalEarnedPoints > 0), isContent: true));
        }

        /// <summary>
        /// Score begins the keys of the score tables, Milestone those of the preview icon.
        /// </summary>
        private const string Score = "UI/Survival_Tooltip_Description_ScoreBreakdown_", Milestone = "UI/Survival_BPP_Milestone_";

        /// <summary>The position of points for damage, which are indented below their enemy.</summary>
        private static readonly Vector2 _indented = new(0.1f, 1);

        /// <summary>Explains a reward during a survival battle: the unit that joins the player, or the higher rarity.</summary>
        public static void SurvivalIngameRewardTitle(Localize title, Localize description, SurvivalBattleRewardWidget.ViewData viewData, IUnitProgression unitProgression)
        {
            // A higher rarity takes precedence. If the data has both a rarity and a power-up, the
            // rarity is shown and the unit is ignored.
            if (viewData.RarityUp is { } rarity)
            {
                Survival.RarityUp_Name(title, rarity);
                description.Show("UI/Survival_RarityUp_Description");
                return;
            }
            // Each step must succeed: there is an id, the progression knows a unit for it, and the
            // unit has at least one passive ability with an id. Otherwise both labels keep the
            // text they had. Just the first passive ability is explained; further ones are
            // ignored.
            if (viewData.PowerUpId is not { } unitId || unitProgression.GetNpcUnit(unitId) is not { } unit || unit.GetPassiveAbilities() is not [{ Id: { } ability }, ..]) return;
            // With a rarity for the wave, the ability is described at the highest level the unit
            // can have there: the rarity gives the highest progression index, and that index the
            // highest experience level. Without one, the default AbilityState is used.
            var level = viewData.waveRarity is { } waveRarity
                ? new AbilityState(unitProgression.GetMaxXpLevelForProgressionIndex(unitProgression.GetMaxProgressionLevelForRarity(waveRarity.ToUnitRarity(), unit.Id), unit.Id)) : default;
            // The two flags stand for isReleased and isActive, as the named arguments in
            // AbilityFirstLevel show. The ability comes from the passive list, so isActive is
            // false.
            Abilities.CurrentLevelDescription(description, ability, unitProgression.GetAbilityConfig(ability, level), unitId, true, false);
            Abilities.Name(title, ability, true, false);
        }

        /// <summary>Lists the rewards for defeating a wave.</summary>
        public static DynamicTooltipDefinition SurvivalWaveRewards(Rarity? rarityUp, IEnumerable<string>? powerUpIds)
        {
            // Title and description are passed as methods that write into a label themselves, so
            // no term is needed here and Begin isn't used.
            var rows = new DynamicTooltipDefinition().AddTitle(Survival.Tooltip_Title_WaveReward).AddSeparator().AddDescription(Survival.Tooltip_Description_WaveReward);
            if (rarityUp is { } rarity) rows.AddInfo(text => Survival.RarityUp_Name(text, rarity), withBackground: true);
            // Null is treated like an empty list. There is one row per id in the order given, and
            // repeated ids give repeated rows.
            foreach (var unit in powerUpIds ?? []) rows.AddInfo(text => Units.UnitLongName(text, unit), withBackground: true);
            return rows;
        }

        /// <summary>Lists the points that a wave can bring.</summary>
        public static DynamicTooltipDefinition SurvivalScoreBreakdown(SurvivalWaveState survivalWaveState)
        {
            var (rows, wave) = (Begin("UI/Survival_Tooltip_Title_ScoreBreakdown"), survivalWaveState.WaveState);
            // Index pairs every enemy with its position from 0. The label adds one, so the first
            // entry of the wave is enemy 1.
            foreach (var (i, enemy) in wave.Enemies.Index())
            {
                // Each entry gives two rows: one for defeating the enemies and an indented one for
                // the damage dealt to them. Both get the same amount and points per unit, so an
                // entry with 5 enemies at 20 points hands 5 and 20 to both rows.
                rows.Add(Pair(text => text.Show(Score + "Enemy_Label", ("INDEX", i + 1)), Each(enemy.MaxAmount, enemy.PointsPerUnit)));
                rows.Add(Pair(Term(Score + "DmgDealt_Label"), Each(enemy.MaxAmount, enemy.PointsPerUnit), isIndented: true));
            }
            // The points for clearing the wave get a row of their own. The maximum comes from the
            // wave state and isn't added up from the rows, so a change to the rows doesn't change
            // it.
            return rows.Add(Pair(Cleared(wave.Index), Sum(survivalWaveState.ScoreForClearingWave))).AddSeparator()
                .Add(Pair(Term(Score + "MaxScore"), Sum(survivalWaveState.GetMaxAchievablePointsForClearingTheWave()))).AddSpace().AddSeparator().AddInfo(Score + "DmgDealt_Info");
        }

        /// <summary>Lists the points that a wave has brought.</summary>
        public static DynamicTooltipDefinition SurvivalBattleEndScoreBreakdown(SurvivalWaveScoreUIBreakdown scores)
        {
            var rows = Begin("UI/Survival_Tooltip_Title_ScoreBreakdown");
            // Enemies are numbered by their position in the collection, so its order decides who
            // is enemy 1. The keys of the dictionary are not shown.
            foreach (var (i, enemy) in scores.Enemies.Values.Index())
            {
                // With kills, the row shows the count and the points per kill, for example 3 and
                // 20. With a count of 0 there is nothing to multiply, so the kill points are shown
                // as one plain number. The damage row below always gets a plain number, unlike the
                // one in SurvivalScoreBreakdown.
                rows.Add(Pair(text => text.Show(Score + "Enemy_Label", ("INDEX", i + 1)), enemy.KillsCount != 0 ? Each(enemy.KillsCount, enemy.ScorePerKill) : Sum(enemy.Kills)));
                rows.Add(Pair(Term(Score + "DmgDealt_Label"), Sum(enemy.Damage), isIndented: true));
            }
            // Begin has already drawn a line below the title, so this one is added just when enemy
            // rows stand between them. The same idea guards the line after the skipped and
            // completed rows: no two lines follow each other directly.
            if (scores.Enemies.Count > 0) rows.AddSeparator();
            if (scores.Skipped > 0) rows.Add(Pair(Term(Score + "SkipWave"), Sum(scores.Skipped)));
            // Cleared adds one to the index, so pass it as it is, counted from 0.
            if (scores.Completed > 0) rows.Add(Pair(Cleared(scores.Index), Sum(scores.Completed)));
            if (scores.Skipped > 0 || scores.Completed > 0) rows.AddSeparator();
            rows.Add(Pair(Term(Score + "Total"), Sum(scores.Total)));
            // The note explains the points for damage and would refer to nothing if there are no
            // enemy rows. In that case the total is the last row.
            return scores.Enemies.Count == 0 ? rows : rows.AddSeparator().AddInfo(Score + "DmgDealt_Info");
        }

        public static DynamicTooltipDefinition SurvivalMilestoneIcon(SurvivalBattlePreviewMilestoneWidget.ViewData viewData)
        {
            var rows = new DynamicTooltipDefinition().AddTitle(Milestone + "Header_Generic");
            // The higher rarity comes first and the medal is the alternative, so at most one of
            // them is described. If the rarity is wanted but the wave has none, the condition
            // fails and the medal still gets its chance. If neither applies, the tooltip has just
            // the general title and info.
            if (viewData.ShowRarityUpgrade && viewData.SurvivalWaveState.WaveState.RarityUpgradeOnCompletion is { } rarity)
                rows.AddDescription(text => text.Show(Milestone + "Title_RarityUp", ("RARITY", Ui.RarityNameTerm(rarity))));
            else if (viewData.ShowMedal && viewData.SurvivalWaveState.Medal is { } medal) rows.AddDescription(text => text.Show(Milestone + "Title_Medal", ("MEDAL", Survival.MedalTerm(medal))));
            return rows.AddSeparator().AddInfo(Milestone + "Info_Generic");
        }

        /// <summary>
        /// A null position leaves the row where it normally stands; the indented position is for
        /// damage below an enemy.
        /// </summary>
        private static DynamicTooltipDoubleTextInfo Pair(Action<Localize> left, Action<Localize> right, bool isIndented = false) => new(left, right, isIndented ? _indented : null);
        /// <summary>
        /// Passes the amount and the points for one as separate values and doesn't multiply them.
        /// How they are combined for the player is up to the text.
        /// </summary>
        private static Action<Localize> Each(int amount, int score) => text => text.Show(Score + "EnemyNumbers", ("AMOUNT", amount), ("SCORE", score));
        /// <summary>
        /// For a number that is already final, such as a total, as opposed to Each.
        /// </summary>
        private static Action<Localize> Sum(int score) => text => text.Show(Score + "WaveNumbers", ("SCORE", score));
        /// <summary>
        /// The single place where the score tables turn a wave index into the number for the
        /// player: index 0 becomes wave 1.
        /// </summary>
        private static Action<Localize> Cleared(int waveIndex) => text => text.Show(Score + "WaveCleared_Label", ("INDEX", waveIndex + 1));

        /// <summary>Explains how a battle brings points for the hero release event.</summary>
        internal static Words ScorePoints(HeroReleaseEventAdditionalLootSourceData score)
        {
            // If the data or its configuration is missing, a new configuration with its default
            // values stands in, so the lines below can read it without checks for null.
            var (mode, config) = (ScoreModeOf(score), score.DataComponent?.scorePointConfig ?? new());
            // The amounts of damage have the titles that the end of the battle shows.
            var byDamage = mode == GameMode.GuildBoss ? config.TryGetGuildBossScorePoints(score.CurrentGuildBossTierRarity) ?? [] : [];
            // Three modes have a description of their own, and any other mode gets an empty term.
            // The parameters are the same set for every mode, and each text picks what it needs. A
            // table of damage adds two numbered parameters per step, starting with
            // DAMAGE_TABLE_SP_0 and DAMAGE_TABLE_TITLE_0; outside guild boss battles, or without a
            // table for the rarity, there are none. The difficulty factor is the one for PvP in
            // that mode and the one for campaigns in every other. The event name is translated
            // here, with the name of the faction already inside it.
            return new(
                mode is GameMode.Campaign or GameMode.PvP or GameMode.GuildBoss ? $"UI/HeroReleaseEvent_ScorePoints_{mode}_Tooltip_Description" : "",
                [.. byDamage.Index().SelectMany(it => ((string, object?)[])[($"DAMAGE_TABLE_SP_{it.Index}", it.Item), ($"DAMAGE_TABLE_TITLE_{it.Index}", GuildBoss.GuildBossBattleEndTitleTerm(it.Index))]),
                ("MIN_SP", score.MinScorePoints), ("MAX_SP", score.MaxScorePoints), ("POWER_SP", score.PowerScorePoints),
                ("DIFFICULTY_SP", mode == GameMode.PvP ? config.pvpScorePointsDifficultyMultiplier : config.campaignScorePointsDifficultyMultiplier),
                ("EVENT", HudTexts.Get("UI/HeroReleaseEvent_Name", ("FACTION", HudTexts.Get(Units.FactionNameTerm(score.FactionId ?? ""))))),
                ("STAMINA_SP", config.campaignScorePointsStaminaMultiplier), ("LIGHTNING_VICTORY_SP", config.campaignScorePointsLightningVictoryDifficultyMultiplier)]);
        }

        /// <summary>The game mode for the points. All campaigns count the same.</summary>
        internal static GameMode ScoreModeOf(HeroReleaseEventAdditionalLootSourceData score) =>
            score.GameMode is GameMode.EliteCampaign or GameMode.MirrorCampaign or GameMode.MirrorEliteCampaign or GameMode.CampaignEvent ? GameMode.Campaign : score.GameMode;

        /// <param name="Modifications">How much each effect on the unit changes the value.</param>
        public sealed record ModifiableStatModifications(OrderedDictionary<EntityId, int>? Modifications, bool IsPercent);

        /// <summary>
        /// What one row needs: the effect that is still on the unit, how much it changes the value,
        /// and the ability it came from, or null. GetValidModifications creates these from the
        /// stored amounts and the states of the effects.
        /// </summary>
        public readonly record struct ModifiableStatModification(EffectType EffectType, int Value, AbilityType? SourceAbility);

        /// <summary>An effect that sets the value, whatever it was before.</summary>
        public readonly record struct ModifiableStatOverride(EffectType EffectType, int Value);

        /// <summary>A chance to block that an effect gives in addition to the unit's own.</summary>
        public readonly record struct AdditionalDamageChance(EffectType EffectType, int Chance, int Damage);

        /// <summary>Fills title and description for a statistic. For an unknown one both labels are unchanged.</summary>
        public static ShowTitleDescriptionCallback HeroDetails_Stat_Tooltip(ItemStat statType, DamageType armorType) => (title, description) =>
        {
            // The cases compare the string value of the statistic, not the name of an enum member,
            // so they must match those strings including upper and lower case. armorType matters
            // for "armor" alone. The choice is made when the callback runs, not when it is
            // created.
            switch (statType.GetStringValue())
            {
                case "movement": HeroDetails_Movement(title, description); break;
                case "shield": HeroDetails_ShieldHealth(title, description); break;
                case "hp": HeroDetails_Health(title, description); break;
                case "fixedArmor": HeroDetails_FixedArmor(title, description); break;
                case "dmg": HeroDetails_Damage(title, description); break;
                case "armor": HeroDetails_Armor(title, description, armorType); break;
                case "range": HeroDetails_Range(title, description); break;
            }
        };

        public static void HeroDetails_Range(Localize title, Localize description)
        {
            HeroDetails_RangeTitle(title);
            HeroDetails_RangeDescription(description);
        }

        public static void HeroDetails_Movement(Localize title, Localize description)
        {
            HeroDetails_MovementTitle(title);
            HeroDetails_MovementDescription(description);
        }

        public static void HeroDetails_Damage(Localize title, Localize description)
        {
            HeroDetails_DamageTitle(title);
            HeroDetails_DamageDescription(description);
        }

        /// <summary>
        /// The sign selects the key and is then removed from the number, so that the text can
        /// phrase it. A change of -15 percent uses UI/Unit_Stat_Modification_Negative_Pct with MOD
        /// 15. Zero counts as positive. Translations therefore need four entries: both signs, with
        /// and without percent.
        /// </summary>
        public static void HeroDetails_Modification(Localize info, EffectType effectType, AbilityType? sourceAbility, int modification, bool isPercent) => info.Show(
            $"UI/Unit_Stat_Modification_{(modification < 0 ? "Negative" : "Positive")}{(isPercent ? "_Pct" : "")}",
            ("EFFECT", EffectName(effectType, sourceAbility)), ("MOD", Size(modification)));

        /// <summary>
        /// An override replaces the value, so there is one text for it and no split by sign or
        /// percent. No ability is passed on, which means the name comes from the effect alone.
        /// </summary>
        public static void HeroDetails_Override(Localize info, EffectType effectType, int value) =>
            info.Show("UI/Unit_Stat_Override", ("EFFECT", EffectName(effectType, null)), ("VALUE", Size(value)));
        /// <summary>
        /// Builds its key like HeroDetails_Modification, but names the statistic instead of the
        /// effect. A change of 10 without percent gives UnitEffects/GenericBuff_Entry_Description,
        /// and -10 the Debuff one. The parameters are Stat and Amount, not in capitals as in most
        /// other texts.
        /// </summary>
        public static void HeroDetails_CompositeEffectEntry(Localize info, StatType statType, int modification, bool isPercent) => info.Show(
            $"UnitEffects/Generic{(modification < 0 ? "Debuff" : "Buff")}_Entry_Description{(isPercent ? "_Pct" : "")}", ("Stat", Units.StatNameTerm(statType)), ("Amount", Size(modification)));

        /// <summary>
        /// Critical damage of 0 has a text of its own, which gets the chance but no damage, so
        /// CRIT_DAMAGE isn't available there. Damage comes before chance in the parameter list, as
        /// for blocking.
        /// </summary>
        public static void HeroDetails_CriticalDescription(Localize description, int critDmg, int critChance)
        {
            if (critDmg == 0) description.Show("UI/Unit_Stat_Description_Critical_Zero_Damage", ("CRIT_CHANCE", critChance));
            else description.Show("UI/Unit_Stat_Description_Critical", ("CRIT_CHANCE", critChance), ("CRIT_DAMAGE", critDmg));
        }

        /// <summary>
        /// The first row that is displayed has another text than those after it, so the caller must
        /// keep track of the order. The parameters are the same in both.
        /// </summary>
        public static void HeroDetails_AdditionalBlockDescription(Localize info, EffectType effectType, int blockDmg, int blockChance, bool isFirstDisplayed) => info.Show(
            isFirstDisplayed ? "UI/Unit_Stat_Description_Block_Exra_First" : "UI/Unit_Stat_Description_Block_Extra",
            ("BLOCK_CHANCE", blockChance), ("BLOCK_DAMAGE", blockDmg), ("EFFECT", EffectName(effectType, null)));

        /// <summary>
        /// Names the effect without an amount, for changes that can't be written as one number.
        /// </summary>
        public static void HeroDetails_CustomStatModificationSource(Localize info, EffectType effectType) =>
            info.Show("UI/Unit_Stat_Modification_Custom", ("EFFECT", EffectName(effectType, null)));

        /// <summary>Adds a row for each modification whose effect is still on the unit, and then one for the effect that sets the value.</summary>
        public static void CreateModifiableStatDynamicTooltipDefinition(
            DynamicTooltipDefinition tooltipDefinition, IReadOnlyDictionary<EntityId, UnitEffectState> unitEffects, StatOverrideData? statOverride,
            params ReadOnlySpan<ModifiableStatModifications> modifications)
        {
            // Each group becomes one component of its own, because the percent flag belongs to the
            // group: all amounts in a group are either percentages or plain numbers. Groups
            // without a valid entry add nothing, so no empty component appears.
            foreach (var part in modifications)
                if (GetValidModifications(unitEffects, part.Modifications) is { Count: > 0 } valid) tooltipDefinition.Add(GenerateModificationsTooltipComponent(valid, part.IsPercent));
            // Comes last, so the effect that sets the value stands below those that change it.
            CreateOverridableStatDynamicTooltipDefinition(tooltipDefinition, unitEffects, statOverride);
        }

        /// <summary>Adds a row for the effect that sets the value, if it is still on the unit.</summary>
        public static void CreateOverridableStatDynamicTooltipDefinition(
            DynamicTooltipDefinition tooltipDefinition, IReadOnlyDictionary<EntityId, UnitEffectState> unitEffects, StatOverrideData? statOverride)
        {
            // Adds nothing if there is no override or its effect is gone, so callers need no check
            // of their own.
            if (GetValidOverride(unitEffects, statOverride) is { } set) tooltipDefinition.Add(GenerateOverrideTooltipComponent(set));
        }

        /// <summary>
        /// Null gives false, as comparing with true turns a missing result into false. It uses the
        /// same filter as the rows, so it is true exactly when at least one group would add a row.
        /// </summary>
        public static bool HasValidModifications(IReadOnlyDictionary<EntityId, UnitEffectState> unitEffects, IEnumerable<ModifiableStatModifications>? modifications) =>
            modifications?.Any(it => GetValidModifications(unitEffects, it.Modifications).Count > 0) == true;

        public static DynamicTooltipInfoList GenerateOverrideTooltipComponent(ModifiableStatOverride statOverride) =>
            new([info => HeroDetails_Override(info, statOverride.EffectType, statOverride.Value)]);
        /// <summary>
        /// The list is built at once, but each text is written when its callback runs. The percent
        /// flag applies to every entry, which is why groups with different units can't be merged
        /// into one call.
        /// </summary>
        public static DynamicTooltipInfoList GenerateModificationsTooltipComponent(OrderedDictionary<EntityId, ModifiableStatModification> modifications, bool isPercent) =>
            new([.. modifications.Values.Select(it => (Action<Localize>)(info => HeroDetails_Modification(info, it.EffectType, it.SourceAbility, it.Value, isPercent)))]);

        /// <summary>
        /// Stored amounts can belong to effects that have ended. Callers should use this result and
        /// not the raw dictionary, or the tooltip would name effects that are no longer on the
        /// unit.
        /// </summary>
        public static OrderedDictionary<EntityId, ModifiableStatModification> GetValidModifications(
            IReadOnlyDictionary<EntityId, UnitEffectState> unitEffects, OrderedDictionary<EntityId, int>? modifications)
        {
            OrderedDictionary<EntityId, ModifiableStatModification> valid = [];
            // With amounts for effects A and B, and just B still on the unit, the result has one
            // entry, for B. The order of the amounts is kept, null counts as empty, and amounts
            // are not added together. The type and the source ability come from the state of the
            // effect, as the stored data has just the id and the amount.
            foreach (var (effect, amount) in modifications ?? [])
                if (unitEffects.TryGetValue(effect, out var state)) valid[effect] = new(state.Type, amount, state.SourceAbility);
            return valid;
        }

        /// <summary>
        /// The result is null unless the override has a value as well as an effect id, and the
        /// effect is still on the unit. An override of 0 is a value and passes.
        /// </summary>
        public static ModifiableStatOverride? GetValidOverride(IReadOnlyDictionary<EntityId, UnitEffectState> unitEffects, StatOverrideData? statOverride) =>
            statOverride is { Value: { } value, EntityId: { } effect } && unitEffects.TryGetValue(effect, out var state) ? new(state.Type, value) : null;

        /// <summary>
        /// The chances decide which effects are listed: an effect with damage but no chance is left
        /// out, as is one that is no longer on the unit. Either dictionary can be null.
        /// </summary>
        public static OrderedDictionary<EntityId, AdditionalDamageChance> GetValidAdditionalBlockValues(
            IReadOnlyDictionary<EntityId, UnitEffectState> unitEffects, OrderedDictionary<EntityId, int>? additionalBlockChances, OrderedDictionary<EntityId, int>? additionalBlockDamages,
            int defaultBlockDamage, int defaultBlockModifiation)
        {
            OrderedDictionary<EntityId, AdditionalDamageChance> valid = [];
            // The damage is that of the effect if it has its own, else the default, and the
            // modification is added in both cases. With a default of 100 and a modification of 20,
            // an effect without its own damage gives 120 and one with 50 gives 70. The chance is
            // taken over unchanged.
            foreach (var (effect, chance) in additionalBlockChances ?? [])
                if (unitEffects.TryGetValue(effect, out var state))
                    valid[effect] = new(state.Type, chance, (additionalBlockDamages?.TryGetValue(effect, out var damage) == true ? damage : defaultBlockDamage) + defaultBlockModifiation);
            return valid;
        }

        /// <summary>The name of the effect, or else that of its ability, as a value without a name would mean nothing.</summary>
        internal static string EffectName(EffectType effect, AbilityType? source) =>
            Terms.TryGet(UnitEffects.NameTerm(effect, source), out var name, globals: true) ? name : HudTexts.EffectName(effect, $"{source}");

        // The absolute value as a long, as int.MinValue has no positive counterpart.
        private static long Size(int value) => Math.Abs((long)value);

        /// <summary>
        /// The text depends on the type of the damage profile, while the ratio comes from the
        /// profile itself, so both must describe the same weapon. Unlike the Show methods for
        /// weapons, this parameter is not written in capitals.
        /// </summary>
        public static void DamageProfile(Localize tooltip, DamageProfileType damageProfileType, DamageProfileDto damageProfile) =>
            tooltip.Show(Units.WeaponDamageProfileTooltipTerm(damageProfileType), ("piercingDmgPct", damageProfile.PiercingRatio));
        public static void WeaponProfileTitle(Localize label, WeaponProfile weaponProfile) => label.Show(weaponProfile.IsMelee ? "UI/WeaponProfile_Melee_Title" : "UI/WeaponProfile_Ranged_Title");

        // The first description tells which enemies the weapon reaches, the second how often it hits.
        public static void WeaponProfile_Ranged_Description1(Localize label, WeaponProfile weaponProfile, int attackDamage, int extraHits) =>
            ShowWeapon(label, weaponProfile, attackDamage, extraHits, "UI/WeaponProfile_Ranged_Description1");
        public static void WeaponProfile_Ranged_Description2(Localize label, WeaponProfile weaponProfile, int attackDamage, int extraHits) =>
            ShowWeapon(label, weaponProfile, attackDamage, extraHits, "UI/WeaponProfile_Ranged_Description2");
        public static void WeaponProfile_Melee_Description1(Localize label, WeaponProfile weaponProfile, int attackDamage, int extraHits) =>
            ShowWeapon(label, weaponProfile, attackDamage, extraHits, "UI/WeaponProfile_Melee_Description1");
        public static void WeaponProfile_Melee_Description2(Localize label, WeaponProfile weaponProfile, int attackDamage, int extraHits) =>
            ShowWeapon(label, weaponProfile, attackDamage, extraHits, "UI/WeaponProfile_Melee_Description2");

        /// <summary>
        /// A weapon without a range leaves RANGE untouched, so the text used for it must not rely
        /// on that parameter. HITS is the weapon's own number plus the extra ones: 2 and 1 give 3.
        /// The damage is passed as it is, not multiplied by the hits.
        /// </summary>
        public static void AddWeaponProfileParameters(Localize label, WeaponProfile weaponProfile, int attackDamage, int extraHits)
        {
            if (weaponProfile.Range is { } range) label.SetParameter("RANGE", $"{range}");
            label.SetParameter("HITS", $"{weaponProfile.Hits + extraHits}").SetParameter("DAMAGE", $"{attackDamage}");
        }

        private static void ShowWeapon(Localize label, WeaponProfile weaponProfile, int attackDamage, int extraHits, string term)
        {
            // The parameters are set before the term, so they are in place when the label gets its
            // new text. The four descriptions get the same set and differ just in the term.
            AddWeaponProfileParameters(label, weaponProfile, attackDamage, extraHits);
            label.Term = term;
        }

        public static void WeaponProfile_DamageType(Localize label, WeaponProfile weaponProfile) =>
            label.Show("UI/WeaponProfile_DamageType", ("DAMAGE_TYPE", Units.WeaponDamageProfileNameTerm(weaponProfile.DamageProfileType)));

        /// <summary>Lists all weapons of a unit, and what effects add to them.</summary>
        public static void CreateWeaponsDynamicTooltipDefinition(
            DynamicTooltipDefinition tooltipDefinition, IEnumerable<WeaponProfile> weaponProfiles, int unitDamage, ICollection<UnitTrait> unitTraits, int extraHits = 0,
            IReadOnlyDictionary<EntityId, UnitEffectState>? unitEffects = null, OrderedDictionary<EntityId, int>? unitExtraHitsModifications = null,
            OrderedDictionary<EntityId, int>? unitExtraPierceModifications = null)
        {
            // Adds to a definition that the caller owns instead of returning a new one, so rows
            // that it already has stay above the title.
            tooltipDefinition.AddTitle(UnitInfoHUD_WeaponProfilesTitle);
            foreach (var weapon in weaponProfiles)
            {
                // Depends on the traits as well as on the weapon, so it is worked out for every
                // weapon in turn. A weapon must have a damage profile: the exclamation mark just
                // silences the compiler, and the loop over its traits would throw on null.
                var piercingRatio = StaticBattleRules.Damage.GetPiercingRatio(weapon.DamageProfile!, unitTraits);
                // Chosen once per weapon, so the rows below are the same for both kinds. The four
                // methods must keep the same signature for this to compile.
                Action<Localize, WeaponProfile, int, int> reach = weapon.IsMelee ? WeaponProfile_Melee_Description1 : WeaponProfile_Ranged_Description1,
                    hits = weapon.IsMelee ? WeaponProfile_Melee_Description2 : WeaponProfile_Ranged_Description2;
                // The separator comes before the weapon, so it also divides the first weapon from
                // the title. The callbacks hold variables declared inside the loop, so each weapon
                // keeps its own texts and ratio.
                tooltipDefinition.AddSeparator().AddSubtitle(title => WeaponProfileTitle(title, weapon))
                    .AddDescription(text => reach(text, weapon, unitDamage, extraHits)).AddDescription(text => hits(text, weapon, unitDamage, extraHits)).AddSpace()
                    .Add(new DynamicTooltipInfoList([text => WeaponProfile_DamageType(text, weapon), text => WeaponProfile_PiercingDamage(text, piercingRatio)]));
                // Traits without a text of their own are passed over silently, so a new trait
                // appears here as soon as a term UI/WeaponProfile_ with its name exists.
                foreach (var trait in weapon.DamageProfile!.DamageTraits)
                    if (Terms.Has($"UI/WeaponProfile_{trait}")) tooltipDefinition.AddDescription(text => text.Show($"UI/WeaponProfile_{trait}"));
            }
            // The damage belongs to the unit and not to a weapon, so it is written once, after the
            // loop.
            tooltipDefinition.AddSeparator().AddDescription(text => WeaponProfile_Damage(text, unitDamage));
            // && binds more tightly than ||, so this leaves if the effects are unknown or if both
            // dictionaries are null or empty. One filled dictionary is enough to go on.
            if (unitEffects == null || unitExtraHitsModifications is not { Count: > 0 } && unitExtraPierceModifications is not { Count: > 0 }) return;
            tooltipDefinition.AddSeparator();
            // The flags set the unit of the amounts: extra hits are plain numbers, extra piercing
            // is a percentage. Null stands for the override, as none applies here.
            CreateModifiableStatDynamicTooltipDefinition(tooltipDefinition, unitEffects, null, new(unitExtraHitsModifications, false), new(unitExtraPierceModifications, true));
        }

        public static void AbilityFirstLevelWithUnlockInfo(
            Localize title, Localize description, Localize info, string abilityId, UnitRarity rarityNeededToUnlock, StatefulAbilityConfiguration? abilityConfig, string? ownerUnitId)
        {
            // The ability is described as in the method without the unlock info; the third label
            // then tells which rarity unlocks it.
            AbilityFirstLevel(title, description, abilityId, abilityConfig, ownerUnitId);
            Ui.UpgradeAbilityPopup_UnlockText(info, rarityNeededToUnlock);
        }

        public static void AbilityFirstLevel(
            Localize title, Localize description, string abilityId, StatefulAbilityConfiguration? abilityConfig, string? ownerUnitId, string? variableValueOverride = null)
        {
            Abilities.Name(title, abilityId, isReleased: true, isActive: null);
            // Writes with the same flags as the name above: released, and with isActive left open
            // as null. The override of the value follows the named arguments by position, which C#
            // allows just while those stand in their own places, so they can't be reordered.
            Abilities.CurrentLevelDescription(description, abilityId, abilityConfig, ownerUnitId, isReleased: true, isActive: null, variableValueOverride);
        }

        /// <summary>
        /// The rarity is handed over as a term with its color, here the one for items, whereas
        /// locked slots on the hero screen use the one for units.
        /// </summary>
        public static void ItemEquipment_Locked(Localize title, ItemRarity rarityNeededForUnlock) =>
            title.Show("UI/ItemEquipmentPopup_LockedItem_Tooltip", ("RARITY_NEEDED", Items.NewColouredRarityNameTerm(rarityNeededForUnlock)));

        /// <summary>Writes the texts for a trait. Each label can be null.</summary>
        public static void Trait(Localize? title, Localize? description, UnitTrait trait, StatefulAbilityConfiguration? traitAbilityConfig)
        {
            if (title != null) title.Show(Traits.TraitNameTerm(trait));
            if (description != null) Traits.TraitDescription(description, trait, traitAbilityConfig);
        }

        /// <summary>
        /// The factions are translated here and joined with line breaks into one parameter, so
        /// three factions give three lines. An empty list gives an empty parameter.
        /// </summary>
        public static void Alliance(Localize tooltip, string allianceId, IEnumerable<string> factionIds) =>
            tooltip.Show(Units.GrandAllianceTooltipNameTerm(allianceId), ("FACTIONS", string.Join("\n", factionIds.Select(Units.FactionName))));

        public static void BattleEndScreen_UnitXp(Localize title, Localize xpForNextLevel, Localize description, int missingXpForNextLevel)
        {
            // Title and description are shared with the bar on the hero screen, so changing them
            // there changes this tooltip too. Just the text for the missing points is specific to
            // this one.
            HeroDetails_XpBar(title, description);
            xpForNextLevel.Show("UI/UnitXp_Tooltip_XpNeeded", ("XP_UNTIL_NEXT_LVL", missingXpForNextLevel));
        }

        /// <summary>
        /// Uses the full name, while many other tooltips use the short one. The third label gets
        /// the styled name of the faction.
        /// </summary>
        public static void HeroDetails_HeroDescription(Localize title, Localize description, Localize info, string unitId, string factionId)
        {
            title.Show(Units.UnitNameTerm(unitId));
            description.Show(Units.UnitDescriptionTerm(unitId));
            info.Show(Units.StylizedFactionNameTerm(factionId));
        }

        /// <summary>
        /// Units writes the three labels directly, so there is no key to change here.
        /// </summary>
        public static void UnitFactionTrait(Localize title, Localize description, Localize info, string factionId)
        {
            Units.FactionName(title, factionId);
            Units.FactionDescription(description, factionId);
            Units.FactionAllianceInfo(info, factionId);
        }


        /// <summary>The tooltip for an upgrade that a hero already has.</summary>
        public static DynamicTooltipDefinition AppliedUpgrade(IUpgradeModel upgrade) => Inventory_Upgrade(upgrade).AddSeparator().AddInfo("UI/ApplyUnitUpgradePopup_UpgradeAlreadyApplied");

        /// <summary>
        /// Shared by the inventory and AppliedUpgrade, which adds a note below the result. A change
        /// here appears in both. The statistic is drawn by a component of its own and not written
        /// as text.
        /// </summary>
        public static DynamicTooltipDefinition Inventory_Upgrade(IUpgradeModel upgrade) => new DynamicTooltipDefinition()
            .AddTitle(text => text.Show(Upgrades.UpgradeNameTerm(upgrade.Id))).AddDescription(text => Upgrades.ColouredRarityNameWithUpgrade(text, upgrade.GetRarity())).AddSeparator()
            .Add(new DynamicTooltipUpgradeStat(upgrade.GetItemStat()));

        /// <summary>
        /// Built like the tooltip of an upgrade, but the last part is a sentence with the
        /// experience that the book gives.
        /// </summary>
        public static DynamicTooltipDefinition Inventory_XpBook(IXpBookModel xpBook) => new DynamicTooltipDefinition()
            .AddTitle(text => Consumables.ConsumableName(text, xpBook.Id)).AddDescription(text => Consumables.ColouredRarityName(text, xpBook.GetRarity())).AddSeparator()
            .AddDescription(text => text.Show("UI/InventoryScreen_XpBook_Tooltip_Description", ("XP", xpBook.GetXp())));

        /// <summary>Writes how many points for the battle pass a battle brings. The text differs for modes whose battles can't be won.</summary>
        public static void BattlePass_BattleScreen_Info(Localize title, Localize description, GameMode mode, int score)
        {
            title.Show("UI/BattlePass_Tooltip_Title_BattleScreen");
            // A mode that isn't listed gets the ordinary text, so a new GameMode needs a case here
            // if that wording doesn't fit it. The points are passed under the same name to each of
            // the three.
            description.Show(mode switch
            {
                GameMode.GuildWars or GameMode.Survival => "UI/BattlePass_Tooltip_Body_BattleScreen_Always",
                GameMode.GuildBoss or GameMode.TreasureBeach => "UI/BattlePass_Tooltip_Body_BattleScreen_Standing",
                _ => "UI/BattlePass_Tooltip_Body_BattleScreen",
            }, ("POINTS", score));
        }

        /// <summary>
        /// Shares its title with the battle screen but has one text for the body, so it needs no
        /// game mode.
        /// </summary>
        public static void BattlePass_Raid_Info(Localize title, Localize description, int score)
        {
            title.Show("UI/BattlePass_Tooltip_Title_BattleScreen");
            description.Show("UI/BattlePass_Tooltip_Body_Raid", ("POINTS", score));
        }

        public static void CampaignCharacterOffer_OfferContent(Localize label, IUnitModel unit) =>
            label.Show("Offers/CampaignCharacterOffer_HeroDescription", ("RARITY", Units.ColouredRarityNameTerm(unit.GetRarity())), ("UNITNAME", Units.UnitShortNameTerm(unit.Id)));

        /// <summary>
        /// The string variant of the method above. It returns null if the description has no
        /// translation, so callers must handle that. Here the names are translated first and then
        /// put into the text one after the other, because there is no label to do it.
        /// </summary>
        public static string? CampaignCharacterOffer_OfferContent(IUnitModel unit) =>
            GetTranslatedString("Offers/CampaignCharacterOffer_HeroDescription") is { } text
                ? ReplaceParamInString(ReplaceParamInString(text, "RARITY", Translate(Units.ColouredRarityNameTerm(unit.GetRarity()))), "UNITNAME", Translate(Units.UnitShortNameTerm(unit.Id))) : null;

        /// <summary>
        /// Shows the same description as CampaignCharacterOffer_OfferContent, despite its name. The
        /// names are passed as finished text here and as terms there.
        /// </summary>
        public static void CampaignCharacterOffer_AlreadyInCollection(Localize label, IUnitModel unit) => label.Show(
            "Offers/CampaignCharacterOffer_HeroDescription", ("RARITY", Translate(Units.ColouredRarityNameTerm(unit.GetRarity()))), ("UNITNAME", Translate(Units.UnitShortNameTerm(unit.Id))));
        public static void HeroDetails_RangeTitle(Localize label) => label.Show("UI/Unit_Range");
        public static void HeroDetails_RangeDescription(Localize label) => label.Show("UI/Unit_Stat_Description_Range");
        public static void HeroDetails_MovementTitle(Localize label) => label.Show("UI/Unit_Movement");
        public static void HeroDetails_MovementDescription(Localize label) => label.Show("UI/Unit_Stat_Description_Movement");
        /// <summary>
        /// The title and description of health, shield and fixed armor are set in one step from
        /// fixed terms. Range, movement and damage instead go through separate methods for each
        /// label, so that a caller can fill just one.
        /// </summary>
        public static void HeroDetails_Health(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/Unit_Health", "UI/Unit_Stat_Description_Health");
        public static void HeroDetails_ShieldHealth(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/Unit_Shield", "UI/Unit_Stat_Description_Shield");
        public static void HeroDetails_FixedArmor(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/Unit_FixedArmor", "UI/Unit_Stat_Description_FixedArmor");

        /// <summary>Shows title and description of an entry, whose terms mostly share one name.</summary>
        private static void Explain(Localize title, Localize description, string name, params ReadOnlySpan<(string Name, object? Value)> parameters)
        {
            // For UI/CampaignBattleToken_Tooltip this gives UI/CampaignBattleToken_Tooltip_Title
            // and UI/CampaignBattleToken_Tooltip_Description. Both entries must exist under these
            // endings. The title gets no parameters, so its text can't contain values.
            title.Show(name + "_Title");
            description.Show(name + "_Description", parameters);
        }
    }
}
