using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>What developers do to a player's whole game. Their menu, galleries and tests do it in the same way.</summary>
public static class PlayerTools
{
    /// <summary>Seconds that a server may take.</summary>
    private const float Patience = 20, SecondsToWrite = 3;

    /// <summary>The game's own clock shows that moment from now on, and runs on.</summary>
    public static void TravelTo(this LocalPlayer player, DateTime at) => player.Travel(at - TimeManager.CurrentClientTimeUtc());

    /// <summary>That much time passes at once, and the game hears of all that happened meanwhile.</summary>
    public static void Travel(this LocalPlayer player, TimeSpan by)
    {
        // A clock that stands would jump to the real time first.
        player.Progression.DebugProgression.UnfreezeTime();
        // Whoever goes back must not meet the events of two weeks at once.
        var at = TimeManager.ServerTimeUtc() + by;
        player.Data.liveEvents.ForgetLiveEvents(it => it.activeTimeSlot.start > at);
        player.Progression.DebugProgression.ApplyTimeTravel((long)Math.Round(by.TotalSeconds));
        player.Notice();
    }

    /// <summary>After the clock was moved: another day has others quests, goods and events.</summary>
    internal static void Notice(this LocalPlayer player)
    {
        // Those known do not look stale to whoever went back, although their first day lies ahead.
        if (player.Progression.FeatureUnlocker.HasUnlockedQuests()) player.Progression.questProgression.FetchQuests();
        player.Progression.productsProgression.FetchMerchantProductsIfNeeded();
        player.Progression.LiveEventsProgression.Cheat_RemoveAllNonActiveLiveEvents();
        if (player.Services.IsBelieved) player.Progression.LiveEventsProgression.FetchAllLiveEvents();
        player.Services.Settle();
    }

    /// <summary>Begins anew, as somebody who has never played. Nothing of that player is left, neither here nor on the server.</summary>
    /// <param name="then">Called when the server has agreed, or with the reason why not. On the own machine that is at once.</param>
    public static void Reset(this LocalPlayer player, Action<string?>? then = null)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Player, "Resetting user");
        // What was won before must not arrive afterwards.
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

    /// <summary>The player goes on from another state of the server. What belongs to the former one must not reach it.</summary>
    /// <param name="ask">Asks the server for it.</param>
    /// <param name="then">Called with the reason if nothing came of it.</param>
    public static void TakeState(this LocalPlayer player, Action<EventCallback> ask, Action<string?> then)
    {
        player.Services.clientApi.Debug_ClearGameEventQueue();
        player.Services.SkipNextDiscrepancyCheck();
        ask(refusal =>
        {
            // A server still writes when it answers.
            if (player.Services.localBackend == null && Globals.Get() is { } globals) globals.Run(FadeOverTime.After(SecondsToWrite, GoOn));
            else GoOn();

            void GoOn()
            {
                player.Progression.BattleReconciliationProgression.ClearReconciliationData();
                // Also after a refusal: the server has not heard of all that was done here.
                player.AfterNextSync(problem =>
                {
                    if (problem == null) player.FetchFirstState();
                    then(refusal == null ? problem : refusal.GetErrorMessage());
                });
            }
        });
    }

    /// <summary>A state that developers have put aside on the server for all.</summary>
    /// <inheritdoc cref="TakeState"/>
    public static void BeginFrom(this LocalPlayer player, string template, Action<string?> then) =>
        player.TakeState(answer => PlayerTemplateService.LoadPlayerTemplate(player.Services.GetUserId(), template, answer), then);

    /// <summary>Another account of the server. The former one stays there.</summary>
    public static void CreateNewUser(this LocalPlayer player)
    {
        KalnViewLogger.AddBreadcrumb(LogTopic.Player, "Resetting user id");
        player.Forget();
        Preferences.DeleteAll();
        player.Services.ResetUser();
    }

    /// <summary>Wins the battles of a campaign up to a level with three stars each, one a step, so that the next one is that level.</summary>
    /// <param name="level">Counts from 1. What was won already stays as it is.</param>
    /// <param name="autoPowerLevelUp">A server claims new power levels on the way.</param>
    public static IEnumerable FastForward(this LocalPlayer player, CampaignType type, string campaignId, int level, bool autoPowerLevelUp = true)
    {
        if (!player.Services.IsBelieved)
        {
            // A server believes only itself.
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

    /// <summary>Lessons of the portal are over by then, and what they have summoned waits in letters.</summary>
    public static void ClaimSummons(this LocalPlayer player)
    {
        var inbox = player.Progression.InboxProgression;
        foreach (var item in inbox.GetInboxItems().OfType<DelayedRewardsInboxItem>().Where(it => it.HasValidRewards(DelayedRewardsSource.SummoningPortal)).ToList()) inbox.ClaimInboxItem(item.id);
    }

    /// <summary>As it is saved; without what would open the player's account to others.</summary>
    public static string GetState(this LocalPlayer player) => SavedDataJson.Serialize(player.Data, format: true);

    /// <summary>Asks the server for the player's state.</summary>
    /// <param name="then">Called once, with the reason if no state has come.</param>
    public static void AfterNextSync(this LocalPlayer player, Action<string?> then)
    {
        var isOver = false;
        GlobalEvents.onGameStateSynced += Take;
        player.Services.SyncGameState();
        player.Services.Settle();
        // The own machine has said all by now.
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
