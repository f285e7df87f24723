using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Tooltips
    {
        public static void HeroDetails_CriticalTitle(Localize label) => label.Show("UI/Unit_Critical");
        public static void HeroDetails_BlockTitle(Localize label) => label.Show("UI/Unit_Block");
        public static void UnitInfoHUD_WeaponProfilesTitle(Localize label) => label.Show("UI/UnitInfoHUD_WeaponProfilesTitle");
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
        public static void ComingSoon(Localize label) => label.Show("UI/ComingSoon");
        public static void PowerLevelUpSequenceScreenTooltip(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/PowerLevelUpSequenceScreen_Tooltip_Title", "UI/PowerLevelUpSequenceScreen_Tooltip_Description");
        public static void TreasureBeach_Description(Localize title, Localize description) =>
            (title.Term, description.Term) = ("UI/GameMode_Screen_TreasureBeach_Title", "UI/TreasureBeach_Description");
        public static void TreasureBeach_Tooltip_BattlePreview(Localize label) => label.Show("UI/TreasureBeach_Tooltip_BattlePreview");
        public static void TreasureBeach_ProgressBar_Tooltip_Text(Localize label) => label.Show("UI/TreasureBeach_ProgressBar_Tooltip_Text");
        public static void LinearHeroEvent_BES_Progressbar(Localize label) => label.Show("UI/LinearHeroEvent_BES_Progressbar");
        public static void SyncPvp_BPP_TimeBank(Localize label) => label.Show("UI/SyncPvp_BPP_Tooltip_timebank");
        public static void SyncPvp_BPP_TurnTime(Localize label) => label.Show("UI/SyncPvp_BPP_Tooltip_timePerTurn");
        public static void Campaign_Boss3d_TopInfo(Localize label) => label.Show("UI/CampaignScreen_Boss3dTooltip_InfoTop");
        public static void Campaign_Boss3d_BottomInfo(Localize label) => label.Show("UI/CampaignScreen_Boss3dTooltip_BottomInfo");
        public static void Campaign_StarChestCompleted(Localize label) => label.Show("UI/CampaignScreen_Tooltip_StarChestCompleted");
        public static void Campaign_StarChestReady(Localize label) => label.Show("UI/CampaignScreen_Tooltip_StarChestReady");
        public static void Campaign_StarChestNotCompleted(Localize label) => label.Show("UI/CampaignScreen_Tooltip_StarChestUncompleted");
        public static void CampaignCharacterOffer_OfferContent_Title(Localize label) => label.Show("Offers/CampaignCharacterOffer_OfferContent_Title");
        public static void CampaignCharacterOffer_AlreadyInCollection_Title(Localize label) => label.Show("Offers/CampaignCharacterOffer_AlreadyInCollection_Title");
        public static void CampaignCharacterOffer_CheaperPrizeTitle(Localize label) => label.Show("Offers/CampaignCharacterOffer_CheaperPrizeTitle");
        public static void SyncPvp_Unranked_Tooltip_Info(Localize label) => label.Show("UI/SyncPvp_Unranked_Tooltip_Info");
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
    }
}
