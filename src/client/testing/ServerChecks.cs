using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// What players rarely ask a server for, or only developers do. Each check ends with the whole state of the player, in which any difference is logged as an error. The rest of
/// a server is checked by playing on it.
/// </summary>
internal static class ServerChecks
{
    private const string NotAvailable = "not_available";

    /// <summary>Each for itself, so that one that fails does not hide the others.</summary>
    public static readonly AutoBotProgram[] All =
    [
        Check("server-forgotten", "to be forgotten, and to stay", ToBeForgotten), Check("server-terms", "the terms of service", Terms), Check("server-loyalty", "the loyalty programme", Loyalty),
        Check("server-transfer", "the code that brings the account to another device", TransferCode), Check("server-power", "the power of heroes", Power),
    ];

    private static AutoBotProgram Check(string name, string help, Func<UserProgression, IEnumerable<AutoBotWait>> steps) => new(name, $"what only the server knows: {help}", new AutoBotSequence(help, null) { Steps = steps });

    private static GameServices Server => Globals.Get().gameServices;

    private static IEnumerable<AutoBotWait> ToBeForgotten(UserProgression player)
    {
        player.termsOfServiceProgression.RequestToBeForgotten();
        player.termsOfServiceProgression.CancelAccountRequestToBeForgotten();
        return Agree();
    }

    private static IEnumerable<AutoBotWait> Terms(UserProgression player)
    {
        player.termsOfServiceProgression.AcceptTermsOfService(TermsOfServiceType.RegularTermsOfService);
        return Agree();
    }

    /// <summary>The last point of a tier leads to the next one.</summary>
    private static IEnumerable<AutoBotWait> Loyalty(UserProgression player)
    {
        var loyalty = player.LoyaltyProgression;
        if (loyalty.GetLoyaltyConfig().GetTier(0) is not { } first) return [];
        loyalty.Cheat_SetLoyaltyTiersAndPoints(0, 0, 0);
        foreach (var points in (int[])[first.GetPointsToNextTier() - 1, 1])
        {
            loyalty.Cheat_AddUnclaimedLoyaltyPoints(points);
            loyalty.Cheat_ClaimUnclaimedLoyaltyPoints();
        }
        loyalty.Cheat_ClaimMilestone(0, 0);
        return Agree();
    }

    private static IEnumerable<AutoBotWait> TransferCode(UserProgression player)
    {
        var codes = player.TransferCodeProgression;
        Answer given = new(), taken = new(), dropped = new();
        codes.RequestTransferCode(given.Take);
        yield return given.Wait("a transfer code");
        given.MustBeGood();
        var own = IdGenerator.GenerateId();
        codes.Cheat_SetTransferCode(own, taken.Take);
        yield return taken.Wait("another transfer code");
        taken.MustBeGood();
        if (!taken.IsMissing)
        {
            Answer twice = new();
            codes.Cheat_SetTransferCode(own, twice.Take);
            yield return twice.Wait("a transfer code that is taken");
            twice.MustBeRefused("a transfer code that somebody has already");
            ConnectOutcome? outcome = null;
            Server.transferCodeConnectService.TransferCodeConnect(own, it => outcome = it);
            yield return new("an answer to the player's own transfer code", () => outcome != null);
            if (outcome!.Result == ConnectResult.OtherAccount) throw new InvalidOperationException("the player's own transfer code leads to another account");
        }
        codes.Cheat_ResetTransferCode(dropped.Take);
        yield return dropped.Wait("the end of the transfer code");
        dropped.MustBeGood();
        foreach (var wait in Agree()) yield return wait;
        if (codes.GetTransferCode() is { } left) throw new InvalidOperationException($"there is still the transfer code {left}");
    }

    /// <summary>Both work it out by the same rules.</summary>
    private static IEnumerable<AutoBotWait> Power(UserProgression player)
    {
        Answer compared = new();
        player.DebugProgression.CompareUnitPowerWithServer([.. player.UnitProgression.GetUnlockedUnits().Select(hero => hero.Id)], compared.Take);
        yield return compared.Wait("the power of heroes");
        compared.MustBeGood();
    }

    /// <summary>The server has heard of everything, and sends what it makes of it.</summary>
    private static IEnumerable<AutoBotWait> Agree()
    {
        yield return new("the server to take what was sent", () => Server.GetGameEventQueueSize() == 0);
        var isThere = false;
        GlobalEvents.onGameStateSynced += Take;
        Server.SyncGameState();
        yield return new("the player's state from the server", () => isThere);

        void Take()
        {
            GlobalEvents.onGameStateSynced -= Take;
            isThere = true;
        }
    }

    private sealed class Answer
    {
        private bool _isThere;
        private Error? _error;

        public void Take(Error? error) => (_isThere, _error) = (true, error);
        public AutoBotWait Wait(string what) => new(what, () => _isThere);

        /// <summary>Not every server has all.</summary>
        public bool IsMissing => _error?.errorCode == NotAvailable;

        public void MustBeRefused(string what)
        {
            if (_error == null) throw new InvalidOperationException($"the server has taken {what}");
        }

        public void MustBeGood()
        {
            if (_error != null && !IsMissing) throw new InvalidOperationException($"the server refused: {_error}");
        }
    }
}
