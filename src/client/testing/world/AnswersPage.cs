/*
 * Brings the menus into situations that depend on a server's answer, without a real one. Controls
 * holds buttons to try them by hand, and States holds named situations that are set up in one go.
 * Both use the same helpers: Summon and HonourHeroes register answers with MadeUp, open the screen
 * and pass on the callback of the request, so that the caller decides when and with what it is
 * answered. Meet instead changes the mood of the made-up server and then makes a real request of
 * the menus.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows the game while it waits for a server, and after refusals, missing answers and very rare rewards.</summary>
public sealed class AnswersPage : MenuPage
{
    public const string Waiting = "Waiting", Honour = "Honoured", HonourRefused = "Honour refused", HonourLate = "Honour without an answer", Ten = "The same hero ten times", Alone = "A new hero alone", Refused = "Summon refused",
        Silent = "Summon without an answer",
        Guilds = "Guilds refused", Opponents = "Arena refused", Away = "Arena without a line", War = "War refused", Boss = "Boss refused", Profile = "Profile refused", Reset = "Reset refused";

    /// <summary>A hero whom the player does not have yet.</summary>
    public const string Summoned = "mirelVindrel";

    public const int Honoured = 500;

    /// <summary>
    /// SecondsUntilAnswer has to stay below LongestWait, or the button "Wait for an answer" would
    /// report the timeout that it is meant to see cancelled.
    /// </summary>
    private const float LongestWait = 5, SecondsUntilAnswer = 3, SecondsUntilTooLate = 7;

    private const int MostHonoured = 14;

    private static readonly string[] _known = ["skorrDestroyer", "sarmaTalvecorSgt", "sarmaAlmoric"];

    /// <summary>
    /// Set by the number controls and read when a button is pressed, so a change holds from the
    /// next press on. The entries of States do not use them.
    /// </summary>
    private int _late = 3, _summoned = 1;

    public override string Name => "answers";

    protected override DebugElement[] Controls =>
    [
        new DebugButton("Wait in vain", () => Await(() =>
        {
            MadeUp.Menus.viewCommandExecutor.HideLoadingPopup();
            Tell("SUCCESS: Timeout happened");
        })) { Note = "Five seconds." },
        new DebugButton("Wait for an answer", () =>
        {
            Await(() => Tell("FAILURE: Timeout happened"));
            // Hiding the popup after 3 seconds has to cancel its timeout of 5. If it did not, the
            // message of failure would follow 2 seconds after that of success.
            Tween.Pause(SecondsUntilAnswer).OnDone(() =>
            {
                MadeUp.Menus.viewCommandExecutor.HideLoadingPopup();
                Tell("SUCCESS: Timeout cancelled");
            });
        }) { Note = "It comes in time." },
        new DebugNumber("Seconds until the server answers", 0, 30, () => _late, to => _late = to), new DebugNumber("Things that are summoned", 1, 30, () => _summoned, to => _summoned = to),
        new DebugButton("Summon somebody", () => Summon(MadeUp.Menus, () => Draw(_summoned), _late)),
        new DebugButton("Honour somebody", () => LetChoose(finish => Tween.Pause(_late).OnDone(() => finish(GiveHonour(MadeUp.Menus))))),
        new DebugButton("Honour somebody in vain", () => LetChoose(finish => Tween.Pause(_late).OnDone(() => finish(new ErrorDelayedRewardsResponseResult())))),
    ];

    /// <summary>
    /// Built once, on the first access, so the actions work on the menus they are given. Where an
    /// entry takes a callback, the way it is used makes the case: Refused calls it with an error,
    /// HonourLate calls it after 7 seconds, and Silent drops it, so that the request stays open.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (Waiting, menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("UI/RovarUzaRudido_ConnectingToServer", 20, menus.viewCommandExecutor.HideLoadingPopup);
        }),
        (Honour, menus => HonourFirst(menus, finish => finish(GiveHonour(menus)))),
        (HonourRefused, menus => HonourFirst(menus, finish => finish(new ErrorDelayedRewardsResponseResult()))),
        (HonourLate, menus => HonourFirst(menus, finish => Tween.Pause(SecondsUntilTooLate).OnDone(() => finish(new ErrorDelayedRewardsResponseResult())))),
        (Ten, menus => Summon(menus, () => [.. Enumerable.Repeat(Reward.ForHero(Summoned), 10)])),
        (Alone, menus => Summon(menus, () => Draw(1))),
        (Refused, menus => Summon(menus, finish => finish(new ErrorSummoningPortalResult()))),
        (Silent, menus => Summon(menus, _ => { })),
        (Guilds, menus => Meet(ServerMood.Refuses, () => menus.viewCommandExecutor.ToGuildTab(true, GuildScreenTabType.Chat))),
        (Opponents, menus => Meet(ServerMood.Refuses, () => menus.viewCommandExecutor.ToPvp(true))),
        (Away, menus => Meet(ServerMood.IsAway, () => menus.viewCommandExecutor.ToPvp(true))),
        (War, menus =>
        {
            // The war is begun and its page opened before Meet changes the mood, so that the
            // refusal is kept for the request of the status popup.
            Grow(30);
            MadeUpWar.Begin(Player, Content);
            menus.viewCommandExecutor.ToGuildWars(true);
            Meet(ServerMood.Refuses, () => menus.viewCommandExecutor.ShowGuildWarsWarStatusPopup());
        }),
        (Boss, menus =>
        {
            // Meet grows a player only outside a guild. This one joins a guild first, and so has
            // to be grown here.
            Grow(30);
            MadeUpPlayer.JoinGuild(Player);
            Meet(ServerMood.Refuses, () => menus.viewCommandExecutor.ToGuildBoss(true, forceShowLeaderboardTab: true));
        }),
        (Profile, menus => Meet(ServerMood.Refuses, () => menus.viewCommandExecutor.ShowPlayerProfilePopup("somebody", "Aldery", AvatarData.CreateDefault()))),
        (Reset, menus => Meet(ServerMood.Refuses, () => menus.viewCommandExecutor.ResetUnit(menus.Player.UnitProgression.GetUnlockedUnits()[0].Id, null!, null!, null!, isCheat: false))),
    ];

    private void Await(Action onTimeout) => MadeUp.Menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("UI/RovarUzaRudido_ConnectingToServer", LongestWait, onTimeout);
    private void Tell(string result) => MadeUp.Menus.messagePopup.Get()!.Show(result);

    /// <summary>Sets the server's mood just before a request.</summary>
    private void Meet(ServerMood mood, Action ask)
    {
        if (!Player.Progression.guildProgression.IsInGuild()) Grow(30);
        Player.Progression.FeatureUnlocker.ForceDownloadDLC();
        MadeUp.Menus.viewCommandExecutor.ToHome(false);
        // Settles what is still under way before the mood changes, so that the new mood meets the
        // request in ask and not an earlier one. The second call does the same for the request
        // itself.
        Player.Services.Settle();
        MadeUp.Server.Mood = mood;
        ask();
        Player.Services.Settle();
    }

    private static SuccessfulDelayedRewardsResponseResult GiveHonour(MenuSystems menus)
    {
        DelayedRewardsInboxItem item = new()
        {
            id = new("honour"), type = nameof(InboxItemType.delayedRewards), source = DelayedRewardsSource.HonorYourHeroes,
            rewards = [Reward.ForResource(ResourceType.gold, Honoured).ToRewardDto(), Reward.ForResource(ResourceType.gems, 20).ToRewardDto(), Reward.ForResource(ResourceType.dust, 40).ToRewardDto()],
        };
        // The same item goes into the inbox and into the result. Its id is fixed, so honouring
        // again for the same player is not meant to add a second one.
        menus.Player.InboxProgression.AddInboxItemLocallyIfNotExistent(item);
        return new(new(item));
    }

    private void HonourFirst(MenuSystems menus, Action<Action<IDelayedRewardsResponseResult>> claim)
    {
        HonourHeroes(menus, claim);
        // Waits a second for the popup to open, then confirms for the player. That confirmation is
        // what leads to the claim.
        Tween.Pause(1).OnDone(menus.honorYourHeroes.Get()!.Debug_ConfirmWithFirstHero);
    }

    /// <summary>Shows the choice with as many heroes as the popup may have to hold.</summary>
    private void LetChoose(Action<Action<IDelayedRewardsResponseResult>> claim)
    {
        // Has to come before HonourHeroes, whose line-up is taken from the unlocked heroes, up to
        // MostHonoured of them.
        MadeUp.Menus.Player.UnitProgression.Cheat_UnlockAll();
        HonourHeroes(MadeUp.Menus, claim);
    }

    /// <summary>Shows the choice as it appears after the first victory over certain waves.</summary>
    private void HonourHeroes(MenuSystems menus, Action<Action<IDelayedRewardsResponseResult>> claim)
    {
        Grow(12);
        MadeUp.Answer<IFeatureUnlocker>((question, _) => question == nameof(IFeatureUnlocker.HasUnlockedHonorYourHeroes) ? true : null);
        // Null leaves a question to others, while Answers.None says that a call without a result
        // has been dealt with. The answers are registered before the popup is opened, as it
        // depends on them.
        MadeUp.Answer<IWavesProgression>((question, arguments) =>
        {
            switch (question)
            {
                case nameof(IWavesProgression.HasUnclaimedRewardsOfHonorYourHeroes): return true;
                case nameof(IWavesProgression.GetLineupForHonorYourHeroes): return menus.Player.UnitProgression.GetUnlockedUnits().Take(MostHonoured).ToList();
                case nameof(IWavesProgression.ClaimRewardsOfHonorYourHeroes):
                    // The callback is found by its position, so a change to the parameters of
                    // ClaimRewardsOfHonorYourHeroes breaks this cast at run time, not when
                    // compiling.
                    claim((Action<IDelayedRewardsResponseResult>)arguments[1]!);
                    return Answers.None;
                default: return null;
            }
        });
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowHonorYourHeroesPopupIfNecessary();
    }

    /// <summary>Returns a new hero, shards, and then a hero among every three rewards.</summary>
    private static List<Reward> Draw(int count)
    {
        // With a count of 1 the range is empty and the new hero stays alone. With 6 follow shards
        // at 1, a known hero at 2, things at 3 and 4, and a known hero at 5. A count of 0 would
        // make the range throw, which is why the control begins at 1.
        List<Reward> drawn =
        [
            Reward.ForHero(Summoned), .. Enumerable.Range(1, count - 1).Select(i => i == 1 ? Reward.ForResource(ResourceCategory.Shards, _known[^1], 50)
                : i % 3 == 2 ? Reward.ForHero(_known[Rng.Range(0, _known.Length)]) : RewardsPage.DrawThings(1).First()),
        ];
        // The rewards are logged, to be compared with those on the page.
        foreach (var (i, reward) in drawn.Index()) Log.Write(LogKind.Log, $"Result at {i} will be {reward}");
        return drawn;
    }

    /// <summary>
    /// The rewards are drawn when the portal asks for them, not when the button is pressed. They
    /// are given to the player at once, and only the answer waits for the given seconds. The result
    /// holds them as drawn and as they are after processing, which may have converted heroes.
    /// </summary>
    private void Summon(MenuSystems menus, Func<List<Reward>> draw, int late = 0) => Summon(menus, finish =>
    {
        var drawn = draw();
        var given = menus.Player.LootProgression.ProcessRewardsLocally(drawn, LootSource.Chest, null, applyBonuses: false);
        LocalSummoningPortalResult result = new(new() { ResultBeforeHeroUnlockConversion = drawn, ResultAfterHeroUnlockConversion = given.Rewards.ConvertAll(it => it.Reward!) });
        if (late > 0) Tween.Pause(late).OnDone(() => finish(result));
        else finish(result);
    });

    /// <summary>
    /// Takes over the request to summon and hands its callback, the fourth argument, to the caller.
    /// If the caller never calls it, the portal goes on waiting.
    /// </summary>
    private void Summon(MenuSystems menus, Action<Action<ISummoningPortalResult>> summon)
    {
        MadeUp.Answer<IProductProgression>((question, arguments) =>
        {
            if (question != nameof(IProductProgression.SummonFromPortalIfAffordable)) return null;
            summon((Action<ISummoningPortalResult>)arguments[3]!);
            return Answers.None;
        });
        menus.Player.resourceProgression.AddResourceLocally(ResourceType.summoningToken, 14, ignoreResourceCap: true);
        menus.viewCommandExecutor.ToStoreTab(SummoningPortalScreen.DisplayLocation);
        menus.viewCommandExecutor.OpenSummoningPortal("summoningPortal10");
        // The button ignores taps at the beginning.
        Tween.Pause(1).OnDone(() => menus.confirmSummoningPortal.Get()!.HandleOnConfirmTapped());
    }
}
