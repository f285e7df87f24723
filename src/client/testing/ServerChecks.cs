/*
 * Builds the bot programs that send rare requests to the server and judge the answers. Each check
 * is a sequence of steps that sends requests and yields a wait wherever it needs an answer. Tell
 * drives that sequence, gathers its mistakes and exceptions in one list, and throws at the end if
 * there are any. Answer and Summon hold the reply to one request, and Gaps counts the results of
 * long series. Agree, which most checks use near their end, first lets the queue of events run
 * empty and then asks for the whole state.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Checks of requests that players rarely make, or only developers. Each check ends with a comparison of the player's whole state, in which any difference is logged as an error. All other parts of a server are tested by playing on it.
/// </summary>
internal static class ServerChecks
{
    private const string NotAvailable = "not_available";
    /// <summary>
    /// MachinesToGrow and MostNodes are upper limits, so fewer machines or nodes are accepted.
    /// RaidsAtOnce is the distance between two waits for the server, which keeps the queue short
    /// during many raids.
    /// </summary>
    private const int MachinesToGrow = 3, UpgradeToAdd = 2, FirstSummons = 5, ManySummons = 500, ManyRaids = 1000, RaidsAtOnce = 20, Plenty = 100_000, MostNodes = 100;

    /// <summary>The steps in which a hero grows. A step without values gives the hero an upgrade.</summary>
    private static readonly (string What, HeroGrowth? Growth)[] _growths =
    [
        ("nothing yet", new(Step: 0, Level: 1, Rank: 0)), ("an upgrade", null), ("abilities", new(Step: 3, Level: 3, Rank: 0)), ("more stars", new(Step: 5, Level: 3, Rank: 0)),
        ("a higher rank", new(Step: 5, Level: 3, Rank: 5)), ("all that there is", new(Step: int.MaxValue, Level: 50, Rank: int.MaxValue)),
    ];

    /// <summary>The checks. Each is a program of its own, so that one that fails does not hide the others.</summary>
    public static readonly AutoBotProgram[] All =
    [
        Check("server-forgotten", "to be forgotten, and to stay", ToBeForgotten), Check("server-loyalty", "the loyalty programme", Loyalty), Check("server-terms", "the terms of service", Terms),
        Check("server-transfer", "the code that brings the account to another device", TransferCode), Check("server-power", "the power of heroes", Power),
    ];

    /// <summary>The checks that are only run by name, as they take long or need live events, which only the local backend can start.</summary>
    public static readonly AutoBotProgram[] Longer =
    [
        LongCheck("longer-machines", "three battles of the machines' event", Machines, AutoBotProgram.StartLiveEvent<MachinesOfWarEventModuleData>("machines")),
        LongCheck("longer-portals", "the portals of live events", Portals, AutoBotProgram.StartLiveEvent<SummoningPortalEventModuleDataDto>("specialPortal")),
        LongCheck("longer-summons", "what heroes many summons bring, and how often", Summons), LongCheck("longer-raids", "how often many raids bring what is rare", Raids),
    ];

    /// <summary>
    /// For checks that do not collect mistakes themselves. Their list holds only what Tell adds to
    /// it, which is the exception that ended the steps.
    /// </summary>
    private static AutoBotProgram Check(string name, string help, Func<UserProgression, IEnumerable<AutoBotWait>> steps) => Check(name, help, (player, _) => steps(player));

    /// <param name="steps">The steps of the check. They add the server's mistakes to the list and continue with the parts that do not depend on them.</param>
    private static AutoBotProgram Check(string name, string help, Func<UserProgression, List<string>, IEnumerable<AutoBotWait>> steps) =>
        new(name, $"what only the server knows: {help}", new AutoBotSequence(help, null)
        {
            Steps = player =>
            {
                // Created within Steps, so that each run begins with an empty list. The steps and
                // Tell share this one object: the steps fill it, and Tell reads it after they have
                // ended.
                List<string> faults = [];
                return Tell(name, steps(player, faults), faults);
            },
        });

    /// <summary>
    /// The sequences in "before" come first, so that a live event is started before the steps look
    /// for it. IsOnlyByName also makes the check one that is skipped until it is chosen.
    /// </summary>
    private static AutoBotProgram LongCheck(string name, string help, Func<UserProgression, IEnumerable<AutoBotWait>> steps, params AutoBotSequence[] before)
    {
        var check = Check(name, help, steps);
        return check with { IsOnlyByName = true, Sequences = [.. before, .. check.Sequences] };
    }

    /// <summary>Runs the steps, with their name in the log.</summary>
    private static IEnumerable<AutoBotWait> Tell(string name, IEnumerable<AutoBotWait> steps, List<string> faults)
    {
        // Nothing in this method runs until the first wait is asked for, so the settings below
        // change when the sequence starts and not when it is built.
        QMLogger.LogDebug($"TESTS - RUNNING: {name}");
        // The server has to answer as it answers any player. Logs are not uploaded, as the check also makes wrong requests on purpose.
        Globals.Get().settings.SetCheatMode(false);
        if (Server.logAutoUploadManager is { } uploads) uploads.shouldUploadLogs = false;
        // These settings are global and stay changed after the check. ServerCheckRun keeps the
        // former values and puts them back when its run is complete.
        BatchSizeAtRetry.normalBatchSize = [20, 10, 5, 2, 1];
        // The steps are walked by hand because C# forbids a yield return inside a try block that
        // has a catch. Only MoveNext, where the code of the steps runs, is guarded.
        using var step = steps.GetEnumerator();
        while (true)
        {
            try
            {
                if (!step.MoveNext()) break;
            }
            catch (Exception e)
            {
                // An exception ends the steps but not the report: mistakes found before it stay in
                // the list and are logged together with it.
                faults.Add($"{e}");
                break;
            }
            yield return step.Current;
        }
        if (faults.Count > 0)
        {
            // The mistakes are logged together at the end, as the bot stops at the first error in the log.
            var all = string.Join('\n', faults);
            QMLogger.LogError(all);
            QMLogger.LogError($"TESTS - FAILED: {name}, ABORTING");
            // Ends the sequence with the same text, so that the line about success below is not
            // reached.
            throw new InvalidOperationException(all);
        }
        QMLogger.LogDebug($"TESTS - SUCCEEDED: {name}");
    }

    /// <summary>
    /// Read anew at each use, so no check holds on to an old object.
    /// </summary>
    private static GameServices Server => Globals.Get().gameServices;

    /// <summary>
    /// This is no iterator: both requests are made as soon as the method is called, and only the
    /// waits of Agree follow step by step. The request is cancelled directly after it is made, so
    /// the account is meant to remain.
    /// </summary>
    private static IEnumerable<AutoBotWait> ToBeForgotten(UserProgression player)
    {
        player.termsOfServiceProgression.RequestToBeForgotten();
        player.termsOfServiceProgression.CancelAccountRequestToBeForgotten();
        return Agree();
    }

    private static IEnumerable<AutoBotWait> Terms(UserProgression player)
    {
        // The reset comes first, so that the acceptance is a real change even for a player who has
        // already agreed.
        player.termsOfServiceProgression.Fake_ResetTermsOfService();
        player.termsOfServiceProgression.AcceptTermsOfService(TermsOfServiceType.RegularTermsOfService);
        return Agree();
    }

    /// <summary>Tests the step to the next tier: the last missing point has to lead there.</summary>
    private static IEnumerable<AutoBotWait> Loyalty(UserProgression player)
    {
        var loyalty = player.LoyaltyProgression;
        // Without a first tier there is nothing to test. The empty sequence has no waits and no
        // mistakes, so the check succeeds.
        if (loyalty.GetLoyaltyConfig().GetTier(0) is not { } first) return [];
        loyalty.Cheat_SetLoyaltyTiersAndPoints(0, 0, 0);
        // Reaches the tier in two moves. If it needs 100 points, the first turn adds and claims
        // 99, which leaves the player one short, and the second adds the last 1.
        foreach (var points in (int[])[first.GetPointsToNextTier() - 1, 1])
        {
            loyalty.Cheat_AddUnclaimedLoyaltyPoints(points);
            loyalty.Cheat_ClaimUnclaimedLoyaltyPoints();
        }
        loyalty.Cheat_ClaimMilestone(0, 0);
        return Agree();
    }

    private static IEnumerable<AutoBotWait> TransferCode(UserProgression player, List<string> faults)
    {
        var codes = player.TransferCodeProgression;
        // Each request gets an Answer of its own, as an Answer keeps the reply once it is there
        // and would end a second wait at once.
        Answer given = new(), taken = new();
        // The check needs a player without a code, and it has to leave one behind; the same test
        // is therefore repeated at the end.
        MustHaveNone();
        codes.RequestTransferCode(given.Take);
        yield return given.Wait("a transfer code");
        given.MustBeGood(faults);
        // Drop is an iterator, so calling it does nothing until its waits are walked through.
        foreach (var wait in Drop()) yield return wait;
        var own = IdGenerator.GenerateId();
        codes.Cheat_SetTransferCode(own, taken.Take);
        yield return taken.Wait("another transfer code");
        taken.MustBeGood(faults);
        // The steps inside need a code that the server really holds. If it was refused, or the
        // function is not available, they are left out, and the check goes on with the removal of
        // the code.
        if (taken.IsGood)
        {
            Answer twice = new();
            // Sends the very same code a second time, which the server has to refuse because it is
            // in use.
            codes.Cheat_SetTransferCode(own, twice.Take);
            yield return twice.Wait("a transfer code that is taken");
            twice.MustBeRefused(faults);
            ConnectOutcome? outcome = null;
            Server.transferCodeConnectService.TransferCodeConnect(own, it => outcome = it);
            yield return new("an answer to the player's own transfer code", () => outcome != null);
            // Only a connection to another account is a mistake here; any other result of using
            // the own code is accepted.
            if (outcome!.Result == ConnectResult.OtherAccount) faults.Add("the player's own transfer code leads to another account");
        }
        foreach (var wait in Drop()) yield return wait;
        foreach (var wait in Agree()) yield return wait;
        // Asked after Agree, so that the answer rests on the state that came from the server.
        MustHaveNone();

        IEnumerable<AutoBotWait> Drop()
        {
            Answer dropped = new();
            codes.Cheat_ResetTransferCode(dropped.Take);
            yield return dropped.Wait("the end of the transfer code");
            dropped.MustBeGood(faults);
        }

        void MustHaveNone()
        {
            if (codes.GetTransferCode() is { } code) faults.Add($"Has transfer code: {code}");
        }
    }

    /// <summary>
    /// Compares the power of heroes, which game and server compute by the same rules, for each kind of growth. The server gets the heroes as they are here, and restores the player's own at the end.
    /// </summary>
    private static IEnumerable<AutoBotWait> Power(UserProgression player, List<string> faults)
    {
        var local = Globals.Get().menuSystems.Campaign.Player;
        List<string> heroes;
        // The ids are copied inside the using block because the collection is disposed at its end.
        // With 3 or more machines the list has 4 ids: 3 machines and the first unit that is none.
        // Without such a unit, First throws and the check fails.
        using (var all = player.UnitProgression.GetAllUnitsAndMachines())
            heroes = [.. all.Where(it => it.IsMachineOfWar()).Take(MachinesToGrow).Append(all.First(it => !it.IsMachineOfWar())).Select(it => it.Id)];
        foreach (var (what, growth) in _growths)
        {
            // A row without growth values goes the other way and gives each of the chosen units an
            // upgrade. The comparison below follows in both cases, so one kind of growth that
            // fails does not hide the next.
            if (growth != null) local.Grow(heroes, growth);
            else foreach (var id in heroes) player.UnitProgression.Cheat_ApplyUpgrade(id, UpgradeToAdd);
            Answer compared = new();
            player.DebugProgression.CompareUnitPowerWithServer(heroes, compared.Take);
            yield return compared.Wait($"the power of heroes with {what}");
            compared.MustBeGood(faults);
        }
        // The heroes were changed here by the growth, so their state differs from the server's on
        // purpose. This has to stand before Agree, whose comparison is the next one.
        Server.SkipNextDiscrepancyCheck();
        foreach (var wait in Agree()) yield return wait;
    }

    /// <summary>Starts a run, fights its battles without showing them, and ends it.</summary>
    private static IEnumerable<AutoBotWait> Machines(UserProgression player)
    {
        var machines = player.MachinesOfWarEventProgression;
        if (!machines.GetActiveLiveEvent(out var running, out _)) throw new InvalidOperationException("no event found when getting active event.");
        MowEventActionResult? chosen = null, begun = null;
        machines.SelectUnit(machines.GetSelectableUnits()[0].unitId!, it => chosen = it);
        yield return new("the choice of a machine", () => chosen != null);
        machines.StartRun(0, it => begun = it);
        yield return new("the begin of a run", () => begun != null);
        // Both answers are tested together, so that the message shows which of the two failed.
        // Without a chosen machine and a begun run, the battles below would prove nothing.
        if ((chosen, begun) != (MowEventActionResult.Success, MowEventActionResult.Success)) throw new InvalidOperationException($"the machine was chosen: {chosen}, the run begun: {begun}");
        // Tries the numbers 0 to 99 and keeps the first two nodes that have a progress. If there
        // is only one, nodes[0] and nodes[^1] are the same; if there is none, the access throws
        // and Tell reports it.
        var nodes = Enumerable.Range(0, MostNodes).Where(it => machines.GetBattleProgress(0, it) != null).Take(2).ToList();
        // Three battles with different ids: the first node without a star, the same node again
        // with one star and the lightning flag, and then the last node with one star and no flag.
        foreach (var (id, node, stars, isLightning) in ((int, int, int, bool)[])[(5, nodes[0], 0, false), (10, nodes[0], 1, true), (15, nodes[^1], 1, false)])
        {
            TempBattleData battle = new() { BattleId = id };
            machines.StartBattle(node, battle);
            // No battle is played. A test double takes its place, and the outcome is given
            // directly as a win.
            machines.CompleteBattle(new(battle, TestDouble.New<BattleOfQuests>().Object, [], [], []), BattleOutcome.Win, false, running.liveEventId, node, 0, stars, isLightning);
        }
        // The run is ended before Agree, so that its end is also among the events that the server
        // takes before the states are compared.
        machines.EndRun();
        foreach (var wait in Agree()) yield return wait;
    }

    private static IEnumerable<AutoBotWait> Portals(UserProgression player)
    {
        var events = player.SummoningPortalEventProgression;
        var open = events.GetVisibleSummoningPortalEvents().Where(it => events.GetPortalEventState(it) == LiveEventState.Active).Select(events.GetPortalConfigModel).OfType<SummoningPortalEventConfigModel>().ToList();
        // This only leaves a note. The loop below then has nothing to do, and Agree still runs.
        if (open.Count == 0) yield return AutoBotWait.Tell("no event with a portal runs");
        // A list of its own, as this check gets none from its caller. It is thrown as one
        // exception after Agree, so a portal that fails stops neither the other portals nor the
        // comparison.
        List<string> faults = [];
        foreach (var (portal, liveEvent) in open.SelectMany(it => it.GetPortalIds().Select(portal => (portal, it.liveEventId))))
        {
            Summon summon = new(player, portal, liveEvent);
            yield return summon.Wait;
            string result;
            // Reading Rewards throws if the summon brought no usable result. The text is built
            // inside the try and yielded after it, as a yield return is not allowed there.
            try
            {
                result = $"{portal}: {string.Join(", ", summon.Rewards.Select(it => $"{it.Amount} {it.Id}"))}";
            }
            catch (InvalidOperationException e)
            {
                faults.Add(e.Message);
                continue;
            }
            yield return AutoBotWait.Tell(result);
        }
        foreach (var wait in Agree()) yield return wait;
        if (faults.Count > 0) throw new InvalidOperationException(string.Join('\n', faults));
    }

    private static IEnumerable<AutoBotWait> Summons(UserProgression player)
    {
        player.UnitProgression.Cheat_MaxOutAll();
        // Has to come before Agree, as it applies to the next comparison, which would otherwise
        // meet the changes of the line above.
        Server.SkipNextDiscrepancyCheck();
        foreach (var wait in Agree()) yield return wait;
        var portals = player.productsProgression.GetAllNonEventSummoningPortalIds();
        var portal = portals[^1];
        // The first summons do not count, as their results can be fixed instead of random.
        foreach (var first in (string[])[portal, .. Enumerable.Repeat(portals[0], FirstSummons)]) yield return new Summon(player, first).Wait;
        Gaps gaps = new();
        for (var i = 0; i < ManySummons; i++)
        {
            Summon summon = new(player, portal);
            yield return summon.Wait;
            // Each reward counts as one try, so a summon with 10 rewards adds 10. A hero is
            // counted by its base rarity and not by its id; any other reward adds an empty try,
            // which lengthens the gap.
            foreach (var reward in summon.Rewards) gaps.Add(reward is { Type: RewardType.Hero, Id: { } hero } ? [$"{player.UnitProgression.GetBaseRarity(hero)}"] : []);
        }
        yield return AutoBotWait.Tell($"heroes from {portal}: {gaps}");
    }

    private static IEnumerable<AutoBotWait> Raids(UserProgression player)
    {
        var campaign = player.campaignProgressions.IterateOverAllCampaigns().First();
        // Looks for the first battle that has all its stars and a reward by chance. The + 1
        // includes the last location reached. If no battle fits, -1 takes its place and leads to
        // the exception below.
        var battle = Enumerable.Range(0, campaign.GetLastLocationIndexReached() + 1).Where(it => campaign.GetStarsOfLocation(it) == CampaignProgression.MAX_STARS && campaign.GetChanceRewardForLocation(it).Reward != null)
            .DefaultIfEmpty(-1).First();
        if (battle < 0) throw new InvalidOperationException("no battle with a rare reward has been won with all stars");
        Gaps gaps = new();
        for (var i = 0; i < ManyRaids; i++)
        {
            // Stamina, tickets and tokens are renewed before each raid, so that none of them runs
            // out during the 1000 raids.
            player.staminaProgression.Cheat_RefillStamina();
            player.resourceProgression.Cheat_UpdateResourceAmount(ResourceType.raidTicket, Plenty);
            campaign.CheatResetTokens(battle);
            // Only rewards that came by chance are counted. A raid without one adds an empty list,
            // which counts as a try in vain.
            gaps.Add([.. campaign.RaidLocation(battle)!.Rewards.Where(it => it.Source == LootSource.Chance).Select(it => it.Reward?.Id ?? "")]);
            // Waits after the raids with i = 0, 20, 40 and so on up to 980, which makes 50 waits
            // instead of 1000.
            if (i % RaidsAtOnce == 0) yield return new("the server to take the raids", () => Server.GetGameEventQueueSize() == 0);
        }
        yield return AutoBotWait.Tell($"rare rewards of battle {battle + 1}: {gaps}");
    }

    /// <summary>Waits until the server has received everything, and compares the state that it sends.</summary>
    private static IEnumerable<AutoBotWait> Agree()
    {
        // The queue has to be empty before the state is requested; otherwise the server could send
        // a state in which the last events are still missing. An empty queue needs no wait.
        if (Server.GetGameEventQueueSize() != 0)
        {
            QMLogger.LogDebug("WAIT FOR EMPTY QUEUE");
            yield return new("the server to take what was sent", () => Server.GetGameEventQueueSize() == 0);
            QMLogger.LogDebug("WAIT FOR EMPTY QUEUE COMPLETE");
        }
        var isThere = false;
        // Subscribed before the request, so that an answer that comes at once is not missed.
        GlobalEvents.onGameStateSynced += Take;
        QMLogger.LogDebug("WAIT FOR FULL SYNC");
        Server.SyncGameState();
        yield return new("the player's state from the server", () => isThere);

        void Take()
        {
            // The handler removes itself at the first answer. Otherwise the global event would
            // keep it and call it again at each later sync.
            GlobalEvents.onGameStateSynced -= Take;
            QMLogger.LogDebug("WAIT FOR FULL SYNC COMPLETE");
            isThere = true;
        }
    }

    /// <summary>
    /// Holds the reply to one request. Take is passed as the callback, Wait is yielded until the
    /// reply is there, and one of the two Must methods then judges it.
    /// </summary>
    private sealed class Answer
    {
        private string _what = "";
        /// <summary>
        /// Needed beside the error, which is null both before the reply and after a success.
        /// </summary>
        private bool _isThere;
        private Error? _error;

        public bool IsGood => _isThere && _error == null;

        public void Take(Error? error) => (_isThere, _error) = (true, error);

        public AutoBotWait Wait(string what)
        {
            // Kept for the messages of the Must methods, so Wait has to be called before them;
            // otherwise their text lacks the name of the request.
            _what = what;
            return new(what, () => _isThere);
        }

        public void MustBeRefused(List<string> faults)
        {
            // Any error counts as a refusal here, also the one for a function that is not
            // available.
            if (IsGood) faults.Add($"Expected error: the server has accepted {_what}");
        }

        /// <summary>Adds a mistake if the server refused the request. Some servers do not have all functions, which is no mistake.</summary>
        public void MustBeGood(List<string> faults)
        {
            if (!IsGood && _error?.errorCode != NotAvailable) faults.Add($"the server refused {_what}: {_error}");
        }
    }

    /// <summary>One paid summon.</summary>
    private sealed class Summon
    {
        private readonly string _portal;
        private readonly LiveEventId? _liveEvent;
        private ISummoningPortalResult? _result;

        /// <param name="liveEvent">The live event to which the portal belongs; null for the usual portals.</param>
        public Summon(UserProgression player, string portal, LiveEventId? liveEvent = null)
        {
            (_portal, _liveEvent) = (portal, liveEvent);
            // Both gems and the portal's own tokens are supplied, so that the summon can be paid
            // in either way. A player who can already pay keeps the amounts as they are.
            if (player.productsProgression.CanAffordSummoningPortal(portal) != SummoningPortalAffordability.Affordable)
                foreach (var resource in (ResourceType[])[ResourceType.gems, player.productsProgression.GetSummonTokenType(portal)]) player.resourceProgression.Cheat_UpdateResourceAmount(resource, Plenty);
            // The summon is sent by the constructor itself, so creating the object is enough to
            // pay for it. Yielding Wait only waits for the result.
            player.productsProgression.SummonFromPortalIfAffordable(portal, null, sortHeroLast: liveEvent != null, it => _result = it);
            Wait = new($"a summon from {portal}", () => _result != null);
        }

        public AutoBotWait Wait { get; }

        /// <summary>
        /// Has to be read after Wait has ended. Before that the result is null, which falls to the
        /// last case and throws like a failed summon.
        /// </summary>
        public List<Reward> Rewards => _result switch
        {
            OnlineSummoningPortalResult online => online.DelayedRewards.rewards, LocalSummoningPortalResult local => local.Rewards.ResultBeforeHeroUnlockConversion,
            var other => throw new InvalidOperationException($"summoning failed for {(_liveEvent is { } it ? $"event {it} and " : "")}portalId {_portal}. Result type:{other}"),
        };
    }

    /// <summary>Counts how often each hero appeared, and how many tries without a hero came before.</summary>
    private sealed class Gaps
    {
        /// <summary>
        /// Maps the length of a gap to the number of times it occurred, so the entry 4 with the
        /// value 2 means that two finds each came after four tries in vain.
        /// </summary>
        private readonly SortedDictionary<int, int> _gaps = [];
        private readonly SortedDictionary<string, int> _counts = new(StringComparer.Ordinal);
        private int _since, _all;

        /// <param name="found">The heroes of one try.</param>
        public void Add(List<string> found)
        {
            // Example: two empty tries and then one with a find give the gap 2 once. If the next
            // try has two finds, both are entered with the gap 0, as the first of them has set the
            // counter back.
            _all++;
            if (found.Count == 0) _since++;
            foreach (var it in found)
            {
                _counts[it] = _counts.GetValueOrDefault(it) + 1;
                _gaps[_since] = _gaps.GetValueOrDefault(_since) + 1;
                _since = 0;
            }
        }

        /// <summary>
        /// The example of Add, with all finds named "A", reads "3 A in 4; tries in vain before
        /// each: 0 (2x), 2 (1x)". Empty tries after the last find appear only in the total.
        /// </summary>
        public override string ToString() =>
            $"{string.Join(", ", _counts.Select(it => $"{it.Value} {it.Key}").DefaultIfEmpty("none"))} in {_all}; tries in vain before each: {string.Join(", ", _gaps.Select(it => $"{it.Key} ({it.Value}x)"))}";
    }
}
