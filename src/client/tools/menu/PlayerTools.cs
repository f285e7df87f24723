using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Changes a player's whole game, for developers. Their menu, galleries and tests all use these methods.</summary>
public static class PlayerTools
{
    /// <summary>The seconds to wait for a server's answer, and those that a server needs to write its data.</summary>
    private const float Patience = 20, SecondsToWrite = 3;

    /// <summary>Sets the game's own clock to a moment, from which it runs on.</summary>
    public static void TravelTo(this LocalPlayer player, DateTime at) => player.Travel(at - TimeManager.CurrentClientTimeUtc());

    /// <summary>Moves the game's own clock, and updates everything that depends on the day.</summary>
    public static void Travel(this LocalPlayer player, TimeSpan by)
    {
        // A clock that stands still would jump to the real time first.
        player.Progression.DebugProgression.UnfreezeTime();
        // On the way back, live events that begin later are forgotten, or those of both weeks would run at once.
        var at = TimeManager.ServerTimeUtc() + by;
        player.Data.liveEvents.ForgetLiveEvents(it => it.activeTimeSlot.start > at);
        player.Progression.DebugProgression.ApplyTimeTravel((long)Math.Round(by.TotalSeconds));
        player.Notice();
    }

    /// <summary>Updates quests, goods and live events after a change of the clock.</summary>
    internal static void Notice(this LocalPlayer player)
    {
        // The known quests start later than the new day, so they do not count as outdated after a step back, and are fetched in any case.
        if (player.Progression.FeatureUnlocker.HasUnlockedQuests()) player.Progression.questProgression.FetchQuests();
        player.Progression.productsProgression.FetchMerchantProductsIfNeeded();
        player.Progression.LiveEventsProgression.Cheat_RemoveAllNonActiveLiveEvents();
        if (player.Services.IsBelieved) player.Progression.LiveEventsProgression.FetchAllLiveEvents();
        player.Services.Settle();
    }

    /// <summary>Starts the game again as a new player. All data of the previous one is deleted, here and on the server.</summary>
    /// <param name="then">Called when the server has agreed, or with the reason for its refusal. Without a server it is called at once.</param>
    public static void Reset(this LocalPlayer player, Action<string?>? then = null)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Player, "Resetting user");
        // Earlier rewards must not arrive afterwards.
        player.Services.clientApi.Debug_ClearGameEventQueue();
        player.Services.playerEventService.StopAllRetries();
        player.Forget();
        if (World.Nearest != null) Preferences.DeleteAll();
        player.Services.SkipNextDiscrepancyCheck();
        player.Services.gameEventTools.Cheat_Reset();
        GameCenterService.ClearAchievements();
        player.AfterNextSync(error =>
        {
            if (error == null) player.FetchFirstState();
            player.Keep();
            KalnViewLogger.AddBreadcrumb(LogTopic.Player, "Resetting user done");
            then?.Invoke(error);
        });
    }

    /// <summary>Replaces the player's state by another one of the server. Events of the previous state are dropped, so that they do not change the new one.</summary>
    /// <param name="ask">Asks the server for the new state.</param>
    /// <param name="then">Called at the end, with the reason if it failed.</param>
    public static void TakeState(this LocalPlayer player, Action<EventCallback> ask, Action<string?> then)
    {
        player.Services.clientApi.Debug_ClearGameEventQueue();
        player.Services.SkipNextDiscrepancyCheck();
        ask(refusal =>
        {
            // The server may still be writing when it answers.
            if (player.Services.localBackend == null && Globals.Get() is { } globals) globals.Run(FadeOverTime.After(SecondsToWrite, GoOn));
            else GoOn();

            void GoOn()
            {
                player.Progression.BattleReconciliationProgression.ClearReconciliationData();
                // The state is also fetched after a refusal, as the dropped events have not reached the server.
                player.AfterNextSync(problem =>
                {
                    if (problem == null) player.FetchFirstState();
                    then(refusal == null ? problem : refusal.GetErrorMessage());
                });
            }
        });
    }

    /// <summary>Replaces the player's state by one that developers have saved on the server for all.</summary>
    /// <inheritdoc cref="TakeState"/>
    public static void BeginFrom(this LocalPlayer player, string template, Action<string?> then) =>
        player.TakeState(answer => PlayerTemplateService.LoadPlayerTemplate(player.Services.GetUserId(), template, answer), then);

    /// <summary>Creates another account on the server. The previous one stays there.</summary>
    public static void CreateNewUser(this LocalPlayer player)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Player, "Resetting user id");
        player.Forget();
        Preferences.DeleteAll();
        player.Services.ResetUser();
    }

    /// <summary>Wins the battles before a level of a campaign with three stars each, one in each step, so that this level is next.</summary>
    /// <param name="level">The number of the level, counted from 1. Battles that are won already stay as they are.</param>
    /// <param name="autoPowerLevelUp">Whether a server claims new power levels on the way.</param>
    public static IEnumerable FastForward(this LocalPlayer player, CampaignType type, string campaignId, int level, bool autoPowerLevelUp = true)
    {
        if (!player.Services.IsBelieved)
        {
            // A server does not accept battles that were won by cheating here, so it has to win them itself.
            player.Services.gameEventTools.Cheat_FastForwardBattles(type, campaignId, level - 1, CampaignProgression.MAX_STARS, autoPowerLevelUp);
            yield break;
        }
        for (var index = 0; index < level - 1; index++)
        {
            if (player.Progression.campaignProgressions.GetCampaign(type, campaignId) is { } campaign && campaign.GetStarsOfLocation(index) == CampaignProgression.MAX_STARS) continue;
            MadeUpPlayer.Win(player, player.GetNumber(type, campaignId, index));
            yield return null;
        }
    }

    /// <summary>Claims the summoned units that wait in the inbox. The portal's tutorials are over by then.</summary>
    public static void ClaimSummons(this LocalPlayer player)
    {
        var inbox = player.Progression.InboxProgression;
        foreach (var item in inbox.GetInboxItems().OfType<DelayedRewardsInboxItem>().Where(it => it.HasValidRewards(DelayedRewardsSource.SummoningPortal)).ToList()) inbox.ClaimInboxItem(item.id);
    }

    /// <summary>Returns the state as it is saved, but without the data that would give access to the player's account.</summary>
    public static string GetState(this LocalPlayer player) => SavedDataJson.Serialize(player.Data, format: true);

    /// <summary>Asks the server for the player's state.</summary>
    /// <param name="then">Called once, with the reason if no state has come.</param>
    public static void AfterNextSync(this LocalPlayer player, Action<string?> then)
    {
        var isOver = false;
        GlobalEvents.onGameStateSynced += Take;
        player.Services.SyncGameState();
        player.Services.Settle();
        // Without a server, the answer would have come by now.
        if (player.Services.localBackend != null) End("nobody answers");
        else if (!isOver) Globals.Get()?.Run(Wait());

        void Take() => End(null);

        void End(string? error)
        {
            if (isOver) return;
            isOver = true;
            GlobalEvents.onGameStateSynced -= Take;
            then(error);
        }

        IEnumerator Wait()
        {
            yield return new WaitSeconds(Patience, realTime: true);
            End("the server does not answer");
        }
    }
}
