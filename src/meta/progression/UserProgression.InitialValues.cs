/*
 * Fills an emptied saved state with what a new player starts with, taken from the configuration:
 * the profile, the first campaign battle, units, resources and full stamina. SetInitialValues
 * needs no instance, so UserProgressionDataLoader.InitModel can call it for a new state, while
 * ResetUser calls it after its resets. It only changes the data passed in; both callers save
 * afterwards.
 */
using KalnBattle;
using KalnCore;
using SeenKeys = KalnMeta.FeatureUnlocker;

namespace KalnMeta;

public partial class UserProgression
{
    /// <summary>Gives a new player the resources and units of the start.</summary>
    public static void SetInitialValues(UserProgressionData userProgressionData, GameConfigDto gameConfig)
    {
        GlobalValuesDTO globalValues = gameConfig.globalValues;
        SetInitialProfile(userProgressionData.player, gameConfig);

        CampaignBattlesConfig campaign = gameConfig.battles.campaigns[CampaignType.Standard][0];
        // The flag is true if the first battle limits its attempts: a maxAttempts of 3 gives true,
        // null gives false.
        userProgressionData.campaigns.GetOrAdd(CampaignType.Standard, campaign).AddLevelAndMarkAsUnreached(campaign.battles[0].maxAttempts != null);

        foreach (string unitId in globalValues.initialGameState.initialHeroes)
        {
            IUnitProgressData unit = userProgressionData.units.AddUnit(unitId);
            // A unit that the lineup lacks, or lists without stats, starts at progression index 0.
            unit.Initialize(
                gameConfig.units.lineup.GetValueOrDefault(unitId)?.stats?.ProgressionIndex ?? 0, globalValues.activeAbilityUnlockProgressionRequirement,
                globalValues.passiveAbilityUnlockProgressionRequirement);
            unit.AddXp(globalValues.initialGameState.initialHeroXp);
        }

        foreach (var (name, amount) in globalValues.initialResources ?? [])
        {
            // TryParse also accepts numbers, even one that no member of ResourceType has, so
            // IsDefined is needed to reject those. Unknown names are skipped without a message.
            if (Enum.TryParse(name, out ResourceType type) && Enum.IsDefined(type)) userProgressionData.resources.SetResource(type, amount);
        }

        // Levels count from 1 and the table from 0, so level 1 reads entry 0. The level must
        // already be set in the player's record.
        Level powerLevel = userProgressionData.player.GetRealPowerLevel();
        userProgressionData.energy.SetFullEnergy(gameConfig.player.powerLevelsConfig[powerLevel.ToZeroBasedIndex()].maxStamina);
        userProgressionData.waves.BattleTokens.SetFullEnergy(globalValues.wavesMaxStamina);
        userProgressionData.pvp.BattleTokens.SetFullEnergy(globalValues.pvpMaxStamina);
        userProgressionData.treasureBeach.BattleTokens.SetFullEnergy(gameConfig.battles.treasureBeach?.maxStamina ?? 0);
    }

    /// <summary>Sets the profile of a new player. Its parts do not count as new.</summary>
    private static void SetInitialProfile(PlayerProgressionData player, GameConfigDto gameConfig)
    {
        InitialGameStateDto initial = gameConfig.globalValues.initialGameState;
        player.SetAvatar(new(initial.initialAvatarId, initial.initialAvatarFrameId));
        player.SetProfile(initial.initialProfileThemeId, initial.initialProfileOrnamentId);
        player.SetAvatarFrameUnlocked(initial.initialAvatarFrameId!, true);
        MarkAsSeen(AvatarData.AVATAR_SEEN_KEY, initial.initialAvatarId);
        MarkAsSeen(AvatarData.FRAME_SEEN_KEY, initial.initialAvatarFrameId);

        foreach (PlayerProfileAssetConfigDto asset in gameConfig.player.playerProfileAssets ?? [])
        {
            // An asset without extraData is skipped too, as null differs from Default.
            if (asset.extraData?.type != PlayerProfileAssetExtraDataType.Default) continue;
            if (asset.type == PlayerProfileAssetType.Theme) player.SetPlayerProfileThemeUnlocked(asset.id, true);
            else player.SetPlayerProfileOrnamentUnlocked(asset.id, true);
            MarkAsSeen($"{asset.type}", asset.id);
        }

        player.MarkAsSeen(SeenKeys.CreateSeenKeyFor(Seen.QuestQuickLinksPopup));
        player.MarkAsSeen(SeenKeys.CreateSeenKeyForTutorial(gameConfig.globalValues.tutorial.InventoryMovedTutorial));

        // The key consists of the kind, the part's type and its id, so a later check has to use
        // the same three.
        void MarkAsSeen(string type, string? id) => player.MarkAsSeen(SeenKeys.CreateSeenKeyFor(Seen.PlayerProfile, type, id));
    }
}
