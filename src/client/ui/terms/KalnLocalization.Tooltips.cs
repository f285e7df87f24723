using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Tooltips
    {
        public static void HeroDetails_RangeTitle(Localize label) => label.Show("UI/Unit_Range");
        public static void HeroDetails_RangeDescription(Localize label) => label.Show("UI/Unit_Stat_Description_Range");
        public static void HeroDetails_MovementTitle(Localize label) => label.Show("UI/Unit_Movement");
        public static void HeroDetails_MovementDescription(Localize label) => label.Show("UI/Unit_Stat_Description_Movement");
        public static void HeroDetails_Health(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/Unit_Health", "UI/Unit_Stat_Description_Health");
        public static void HeroDetails_ShieldHealth(Localize title, Localize description) =>
            (title.Term, description.Term) = ("Abilities/NotLocalized", "UI/Unit_Stat_Description_Shield");
        public static void HeroDetails_FixedArmor(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/Unit_FixedArmor", "UI/Unit_Stat_Description_FixedArmor");
        public static void HeroDetails_CriticalTitle(Localize label) => label.Show("UI/Unit_Critical");
        public static void HeroDetails_BlockTitle(Localize label) => label.Show("UI/Unit_Block");
        public static void HeroDetails_FixedArmorTitle(Localize label) => label.Show("UI/Unit_FixedArmor");
        public static void HeroDetails_FixedArmorDescription(Localize label) => label.Show("UI/Unit_Stat_Description_FixedArmor");
        public static void UnitInfoHUD_HealthTitle(Localize label) => label.Show("UI/Unit_Health");
        public static void HeroDetails_DamageTitle(Localize label) => label.Show("UI/Unit_Damage");
        public static void HeroDetails_DamageDescription(Localize label) => label.Show("UI/Unit_Stat_Description_Damage");
        public static void UnitInfoHUD_WeaponProfilesTitle(Localize label) => label.Show("UI/UnitInfoHUD_WeaponProfilesTitle");
        public static void ResourceBar_Gems(Localize title, Localize description, int owned)
        {
            title.Show("UI/ResourcesBar_Gems_Tooltip_Title");
            description.Show("UI/ResourcesBar_Gems_Tooltip_Description", ("GEMS_OWNED", owned));
        }
        public static void ResourceBar_RaidTickets(Localize title, Localize description, int owned)
        {
            title.Show("UI/ResourcesBar_RaidTickets_Tooltip_Title");
            description.Show("UI/ResourcesBar_RaidTickets_Tooltip_Description", ("TICKETS_OWNED", owned));
        }
        public static void ResourceBar_GuildCredits(Localize title, Localize description, int owned)
        {
            title.Show("UI/ResourcesBar_GuildCredits_Tooltip_Title");
            description.Show("UI/ResourcesBar_GuildCredits_Tooltip_Description", ("OWNED_AMOUNT", owned));
        }
        public static void ResourceBar_UnitResetTokens(Localize title, Localize description, int owned)
        {
            title.Show("UI/ResourcesBar_UnitResetToken_Tooltip_Title");
            description.Show("UI/ResourcesBar_UnitResetToken_Tooltip_Description", ("OWNED_AMOUNT", owned));
        }
        public static void ResourceBar_ElderShopCurrency(Localize title, Localize description, int owned)
        {
            title.Show("UI/ResourcesBar_ElderShopCurrency_Tooltip_Title");
            description.Show("UI/ResourcesBar_ElderShopCurrency_Tooltip_Description", ("OWNED_AMOUNT", owned));
        }
        public static void ResourceBar_GuildWarCurrency(Localize title, Localize description, int owned)
        {
            title.Show("UI/ResourcesBar_GuildWarCurrency_Tooltip_Title");
            description.Show("UI/ResourcesBar_GuildWarCurrency_Tooltip_Description", ("OWNED_AMOUNT", owned));
        }
        public static void ResourceBar_RequisitionOrders(Localize title, Localize description, int owned)
        {
            title.Show("UI/ResourcesBar_RequisitionOrders_Tooltip_Title");
            description.Show("UI/ResourcesBar_RequisitionOrders_Tooltip_Description", ("AMOUNT_OWNED", owned));
        }
        public static void ResourceBar_Dust(Localize title, Localize description, int owned)
        {
            title.Show("UI/ResourcesBar_Dust_Tooltip_Title");
            description.Show("UI/ResourcesBar_Dust_Tooltip_Description", ("DUST_OWNED", owned));
        }
        public static void ResourceBar_Gold(Localize title, Localize description, int owned)
        {
            title.Show("UI/ResourcesBar_Gold_Tooltip_Title");
            description.Show("UI/ResourcesBar_Gold_Tooltip_Description", ("GOLD_OWNED", owned));
        }
        public static void GuildBossBattleTokens_Info(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/GuildBossBattleTokens_Tooltip_Headline", "UI/GuildBossBattleTokens_Tooltip_Description");
        public static void TreasureBeachStaminaTokens_Info(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/TreasureBeachStaminaTokens_Tooltip_Headline", "UI/TreasureBeachStaminaTokens_Tooltip_Description");
        public static void WavesStaminaTokens_Info(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/WavesStaminaTokens_Tooltip_Headline", "UI/WavesStaminaTokens_Tooltip_Description");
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
        public static void PvpScreenInfo(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/GameMode_Screen_Pvp_Title", "UI/PVP_Screen_Info");
        public static void PvpCollectedAllTierRewards(Localize label) => label.Show("UI/PVP_CollectedAllTierRewardsTooltip");
        public static void PowerLevelUpSequenceScreenTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/PowerLevelUpSequenceScreen_Tooltip_Title", "UI/PowerLevelUpSequenceScreen_Tooltip_Description");
        public static void TreasureBeach_Description(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/GameMode_Screen_TreasureBeach_Title", "UI/TreasureBeach_Description");
        public static void TreasureBeach_Tooltip_BattlePreview(Localize label) => label.Show("UI/TreasureBeach_Tooltip_BattlePreview");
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
        public static void HeroDetails_CompositeEffectExtraBlockChanceEntry(Localize info, int blockChance, int blockDamage) =>
            info.Show("UnitEffects/GenericBuff_Entry_Description_Block", ("BLOCK_CHANCE", blockChance), ("BLOCK_DAMAGE", blockDamage));
        public static void HeroDetails_Armor(Localize title, Localize description, DamageType armorType)
        {
            title.Show("UnitDetails/Stat_armor_name");
            description.Show(Ui.ArmorDescriptionTerm(armorType));
        }
        public static void HeroDetails_CriticalDescription_Multiple(Localize description, int amount) =>
            description.Show("UI/Unit_Stat_Description_Critical_Multiple", ("AMOUNT", amount));
        public static void HeroDetails_BlockDescription_Multiple(Localize description, int amount) =>
            description.Show("UI/Unit_Stat_Description_Block_Multiple", ("AMOUNT", amount));
        public static void HeroDetails_BlockDescription(Localize description, int blockDmg, int blockChance) =>
            description.Show("UI/Unit_Stat_Description_Block", ("BLOCK_CHANCE", blockChance), ("BLOCK_DAMAGE", blockDmg));
        public static void UnitInfoHUD_HealthDescription(Localize label, int currentHealth, int initialHealth) =>
            label.Show("UI/BattleHUD_Tooltip_Stat_Info", ("CURRENT_STAT", currentHealth), ("MAX_STAT", initialHealth));
        public static void WeaponProfile_Damage(Localize label, int damage) => label.Show("UI/WeaponProfile_Damage", ("DAMAGE", damage));
        public static void WeaponProfile_PiercingDamage(Localize label, int piercingRatio) =>
            label.Show("UI/WeaponProfile_PiercingDamage", ("PIERCING_CHANCE", piercingRatio));
        public static void ResourceBar_Stamina(Localize title, Localize description, int currentStamina, int maxStamina)
        {
            title.Show("UI/ResourcesBar_Stamina_Tooltip_Title");
            description.Show("UI/ResourcesBar_Stamina_Tooltip_Description", ("CURRENT", currentStamina), ("MAX", maxStamina));
        }
        public static void ResourceBar_MachinesOfWarAmmo(Localize label, int currentAmmoAmount) =>
            label.Show("UI/ResourcesBar_MachinesOfWarAmmo_Tooltip_Description", ("OWNED_AMOUNT", currentAmmoAmount));
        public static void ResourceBar_MachinesOfWarAmmo_MaxInfo(Localize label, int maxAmmoAmount) =>
            label.Show("UI/ResourcesBar_MachinesOfWarAmmo_Tooltip_Description_MaxAmmo", ("MAX_AMOUNT", maxAmmoAmount));
        public static void Reward_XpBook(Localize title, Localize description, string consumableId, XpBookRarity rarity)
        {
            Consumables.ConsumableName(title, consumableId);
            Consumables.ColouredRarityName(description, rarity);
        }
        public static void XpReward(Localize title, Localize description, string rewardId)
        {
            title.Show(Resources.XpTitleTerm(rewardId));
            description.Show(Resources.XpDescriptionTerm(rewardId));
        }
        public static void HeroDetails_LockedItemSlot(Localize title, Localize description, ItemType itemSlotId, UnitRarity requiredRarity)
        {
            title.Show(Ui.ItemSlotNameTerm(itemSlotId));
            description.Show("UI/HeroDetailsScreen_LockedItem_Tooltip_Description", ("REQUIRED_RARITY", Units.ColouredRarityNameTerm(requiredRarity)));
        }
        public static void HeroDetails_Stars(Localize title, Localize description, string unitId)
        {
            title.Show("UI/HeroDetailsScreen_Stars_Tooltip_Title");
            description.Show("UI/HeroDetailsScreen_Stars_Tooltip_Description", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        }
        public static void HeroDetails_Rank(Localize title, Localize description, string unitId, int unitRank, bool isReady = false)
        {
            title.Show(Units.RankNameTerm(unitRank));
            description.Show(isReady ? "UI/HeroDetailsScreen_Rank_Tooltip_Ready" : "UI/HeroDetailsScreen_Rank_Tooltip_Description", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        }
        public static void UnitEffectTitle(Localize title, EffectType unitEffect, AbilityType? sourceAbility) =>
            title.Show(UnitEffects.NameTerm(unitEffect, sourceAbility));
        public static void UnitEffectTooltip(Localize tooltip, string unitEffectName) => tooltip.Show(UnitEffects.TooltipTerm(unitEffectName));
        public static void UnitViewEffectTitle(Localize title, ViewEffectType viewEffectType) => title.Show(ViewEffects.NameTerm(viewEffectType));
        public static void CampaignTokens(Localize title, Localize description, int amountOfTriesPerDay)
        {
            title.Show("UI/CampaignBattleToken_Tooltip_Title");
            description.Show("UI/CampaignBattleToken_Tooltip_Description", ("TRIES", amountOfTriesPerDay));
        }
        public static void Campaign_Headline(Localize title, Localize description, string factionId)
        {
            title.Show(Units.FactionNameTerm(factionId));
            description.Show(Units.FactionDescriptionTerm(factionId));
        }
        public static void PlayerAvatar_Unavailable(Localize title, int campaignLevel) =>
            title.Show("UI/PlayerProfilePopup_ChooseAvatar_Unavailable_Tooltip", ("CAMPAIGN_LEVEL", campaignLevel));
        public static void PlayerAvatar_Locked_ByUnit(Localize title, string unitId, bool unlocked) =>
            title.Show(unlocked ? "UI/PlayerProfilePopup_ChooseAvatar_Unlocked_Tooltip_ByUnit" : "UI/PlayerProfilePopup_ChooseAvatar_Locked_Tooltip_ByUnit", ("UNIT_NAME", Units.UnitShortNameTerm(unitId)));
        public static void PlayerProfile_Info(Localize title, Localize description, int chestTier, Level currentPowerLevel, int nextLevelMinPower)
        {
            title.Show("UI/PlayerProfilePopup_InfoTooltip_Title");
            description.Show("UI/PlayerProfilePopup_InfoTooltip_Description", ("CURRENT_CHEST_TIER", chestTier + 1), ("CURRENT_POWER_LEVEL", currentPowerLevel), ("POWER_REQUIRED", nextLevelMinPower));
        }
        public static void HeroReleaseEvent_Info(Localize title, Localize description, string factionId)
        {
            title.Show("UI/HeroReleaseEvent_Name", ("FACTION", Units.FactionNameTerm(factionId)));
            description.Show("UI/HeroReleaseEvent_ShortDescription");
        }
        public static void BattlePreviewPopup_Waves_TooltipAddendum(Localize label, string grandAllianceId, int power) =>
            label.Show("UI/CharacterRestrictions_Tooltip_Addendum_Onslaught", ("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(grandAllianceId)), ("POWER", power));
        public static void CharacterRestriction_Addendum_Alliance(Localize label, string grandAllianceId) =>
            label.Show("UI/CharacterRestrictions_Tooltip_Addendum_Alliance", ("GRAND_ALLIANCE", Units.GrandAllianceNameTerm(grandAllianceId)));
        public static void Campaign_Boss3d_Title(Localize label, string bossId) => Units.UnitShortName(label, bossId);
        public static void Campaign_Boss3d_Description(Localize label, string bossId) => Units.UnitDescription(label, bossId);
        public static string CampaignCharacterOffer_AlreadyInCollection_Title() => HudTexts.Get("Offers/CampaignCharacterOffer_AlreadyInCollection_Title");
        public static void ItemEquipment_AlreadyEquippedByOtherUnit(Localize label, string unitId) =>
            label.Show("UI/ItemEquipmentPopup_Tooltip_ItemAlreadyEquippedByOtherUnit", ("NAME", Units.UnitShortNameTerm(unitId)));
        public static void PlayerAvatarFrame_Unavailable(Localize label, string frameId) => label.Show($"Avatars/{frameId}_Description");
    }
}
