/*
 * Carries out what the player does around the guild's boss: attacking, dropping bombs, claiming
 * rewards and looking up details. The preview popup receives the attack and the bomb as callbacks,
 * which check the progression on each tap and answer with a result enum. The reward methods claim
 * when their popup calls back and then invoke the caller's callback; with nothing pending they
 * invoke it at once, so a caller waiting for it can move on.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>The result of a tap on the button to attack.</summary>
public enum GuildBossAttackResult { StartBattle = 0, OutOfBattleTokens = 1, BossIsDefeated = 2, SeasonIsEnding = 3, Offline = 4 }

/// <summary>The result of a tap on the button to drop a bomb.</summary>
public enum OnBombPressedResult { DropBomb = 0, OutOfBombTokens = 1, BossIsDefeated = 2, SeasonIsEnding = 3, Offline = 4 }

// The guild's boss
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Looked up on each use instead of being stored, so callbacks that run later read the
    /// progression the player has by then.
    /// </summary>
    private IGuildBossProgression Boss => menus.Player.guildBossProgression;

    // Attacks

    public void ShowGuildBossBattlePreviewPopup(GuildBossEncounterModel encounterModel, Action onClosed)
    {
        // Crystals get the guard's popup, and any other encounter type gets the boss' popup.
        AGuildBossPreviewPopup popup = encounterModel.EncounterType == GuildBossEncounterType.Crystal ? menus.guildBossGuardPreview.Get()! : menus.guildBossPreview.Get()!;
        // Rewards and the online flag are read now, while attack and bomb are checked when tapped.
        popup.Show(encounterModel, () => AttackGuildBoss(encounterModel), () => BombGuildBoss(encounterModel), onClosed, Boss.GetPossibleRewards(), Boss.LoadBattleIsOnlineOnly());
    }

    private GuildBossAttackResult AttackGuildBoss(GuildBossEncounterModel encounter)
    {
        // The order decides which reason is told: with 0 HP left after the season has ended, the
        // answer is BossIsDefeated, not SeasonIsEnding.
        if (encounter.RemainingHP < 1) return GuildBossAttackResult.BossIsDefeated;
        if (!Boss.IsCurrentSeasonRunning()) return GuildBossAttackResult.SeasonIsEnding;
        // Values without a case fall through and start the battle, so a new reason for refusal
        // needs its own case.
        switch (Boss.CanStartBattle())
        {
            case CanStartBattle.NoTokens: return GuildBossAttackResult.OutOfBattleTokens;
            case CanStartBattle.Offline: return GuildBossAttackResult.Offline;
        }
        menus.Battles!.StartGuildBossMatch(encounter);
        return GuildBossAttackResult.StartBattle;
    }

    public OnBombPressedResult BombGuildBoss(GuildBossEncounterModel encounter)
    {
        if (encounter.RemainingHP < 1) return OnBombPressedResult.BossIsDefeated;
        if (!Boss.IsCurrentSeasonRunning()) return OnBombPressedResult.SeasonIsEnding;
        switch (Boss.CanDealBombDamage())
        {
            // A running cooldown is reported as a lack of bomb tokens.
            case CanDealBombDamage.CooldownNotOver: return OnBombPressedResult.OutOfBombTokens;
            case CanDealBombDamage.Offline: return OnBombPressedResult.Offline;
        }
        Boss.DealBombDamage(encounter.Parent.Index, encounter.Index);
        return OnBombPressedResult.DropBomb;
    }

    // Rewards

    public void ShowGuildBossRewardPopup(Action onPopupClosed)
    {
        menus.HideLookedUp();
        // Invoked synchronously, before this method returns.
        if (Boss.GetPendingBossReward() is not { } reward)
        {
            onPopupClosed?.Invoke();
            return;
        }
        menus.guildBossReward.Get()!.Show(reward, () =>
        {
            // Asked again because the popup may have been open for a while. If the reward is gone
            // by now, loot stays null and no chest is shown.
            var loot = Boss.GetPendingBossReward() == null ? null : Boss.ClaimBossReward();
            ShowGuildChest(reward.guildBossRewardId, loot, ThenShowUnlocks(null));
            // Runs after the claim, so a caller that reads the progression here no longer meets
            // the reward just claimed.
            onPopupClosed?.Invoke();
        });
    }

    public void ShowGuildBossSeasonEndRewardPopup(Action onPopupClosed)
    {
        menus.HideLookedUp();
        if (Boss.GetSeasonEndReward() is not { } reward)
        {
            onPopupClosed?.Invoke();
            return;
        }
        menus.guildBossSeasonEnd.Get()!.Show(reward, () =>
        {
            var loot = Boss.GetSeasonEndReward() == null ? null : Boss.ClaimSeasonReward();
            // The chest is identified by the reward read before the claim. Once the chest screen
            // has hidden, newly unlocked units are shown, with a check for a campaign unlock.
            ShowGuildChest(reward.guildBossRewardId, loot, new()
            {
                OnOneShotFinishedHiding = _ => Self.ShowIfNeededUnlockedUnitScreen(null, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: true),
            });
            onPopupClosed?.Invoke();
        });
    }

    private void ShowGuildChest(ChestId chest, LootResult? loot, ScreenVisibilityCallbacks callbacks)
    {
        // Refreshes even without loot, so the menus follow the progression in either case.
        menus.Refresh();
        if (loot != null) Self.ShowChestUnlock(chest, loot.Rewards, KalnChestScreen.Style.FlyInChestAndWaitForOpening, callbacks);
    }

    // Information

    public void ShowGuildBossContributions(TierIndex tierIndex, SetIndex setIndex)
    {
        var popup = menus.guildBossContributions.Get()!;
        // Identifies this request. If boss A is asked for and then boss B, the late answer for A
        // no longer matches and is dropped.
        var request = popup.ShowLoading();
        Boss.GetGuildBossSetData(tierIndex, setIndex, (contributions, bossUnitId) =>
        {
            // The player may have asked for another boss by now.
            if (!popup.IsWaitingFor(request)) return;
            if (contributions == null) popup.ShowLoadingError();
            else popup.Show(contributions, bossUnitId ?? "");
        });
    }

    public void ShowGuildBossSupportingBattleInfoPopup(List<GuildBossModifier> modifiers, GuildBossEncounterModel encounterModel)
    {
        // A null list opens nothing, but an empty one still does. The encounter's parent must have
        // a current boss encounter, whose unit is passed beside that of the tapped encounter.
        if (modifiers != null) menus.guildBossModifiers.Get()!.Show(modifiers, encounterModel.Parent.GetCurrentBossEncounter()!.BossUnitId, encounterModel.BossUnitId, encounterModel.MaxHP);
    }
}
