/*
 * Changes the developer's settings for clock, segments and live events in the shared
 * DebugProgressionData, then sends them to the server and saves. Most changes pass through Change
 * or SendAndSave, which keep that order: data first, then server, then save. ClearTimeTravel puts
 * further steps between sending and saving because the game state has to be synchronised as well.
 * Logging in as another user and comparing unit power leave these settings alone.
 */
using KalnBattle;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>Lets a developer play as another user.</summary>
public class UserDebugLoginInfo
{
    /// <summary>
    /// LoginAsOtherUser refuses the login unless all three fields are filled and this one equals
    /// the current environment.
    /// </summary>
    public string? environment;
    public string? userId;
    public string? clientSecret;
}

/// <summary>What developers change about the account and the clock. The server is told, so that its clock and segments are the same.</summary>
public interface IDebugProgression
{
    long? GetTimeTravelInSeconds();
    DateTime? GetFrozenInTimeAt();
    bool GetSuppressLiveEvents();
    Dictionary<string, string> GetSegments();

    /// <summary>Moves the clock this much further.</summary>
    void ApplyTimeTravel(long offsetBySeconds);
    void ClearTimeTravel();
    void FreezeTime();
    void UnfreezeTime();
    void SetSuppressLiveEvents(bool suppressLiveEvents);
    /// <param name="assignedLockId">The lock that puts the player into the segment; null for the segment without a lock.</param>
    void AssignSegmentGroup(string lockConfigGroupId, string? assignedLockId);
    void RemoveSegmentGroup(string lockConfigGroupId);

    /// <returns>Why it did not work, or an empty text.</returns>
    string LoginAsOtherUser(UserDebugLoginInfo? userDebugLoginInfo);

    /// <summary>The login for <see cref="LoginAsOtherUser"/> on another device. It opens the account, so it must not be logged.</summary>
    string GetLoginInfoToShare();

    /// <summary>Compares units with the server's. The log tells which of them differ.</summary>
    void CompareUnitPowerWithServer(List<string> unitIds, Action<Error?>? onComplete);
}

/// <param name="isDevBuild">Only development builds hand out the secret of an account.</param>
public class DebugProgression(
    DebugProgressionData debugProgressionData, IUserProgressionSave userProgressionSave, IGameEventService gameEventService, IDebugSettings debugSettings,
    IGameServices gameServices, IUnitProgression unitProgression, IUnitProgressionData unitProgressionData, ILiveEventsProgression liveEventsProgression,
    IKalnLogger logger, bool isDevBuild) : IDebugProgression
{
    /// <summary>
    /// Gives 0, not null, when no offset is set, because the stored field can't be null.
    /// </summary>
    public long? GetTimeTravelInSeconds() => debugProgressionData.offsetBySeconds;
    public DateTime? GetFrozenInTimeAt() => debugProgressionData.frozenInTimeAt;
    public bool GetSuppressLiveEvents() => debugProgressionData.GetLiveEventSuppression();
    /// <summary>
    /// Hands out the stored dictionary itself. A caller who edits it changes the state without
    /// sending or saving it.
    /// </summary>
    public Dictionary<string, string> GetSegments() => debugProgressionData.segments;

    /// <summary>
    /// Adds to the offset that is already there: 60 followed by a call with 30 gives 90. It also
    /// ends a freeze, since AddOffset clears the stopped time.
    /// </summary>
    public void ApplyTimeTravel(long offsetBySeconds) => Change(() => debugProgressionData.AddOffset(offsetBySeconds));

    public void ClearTimeTravel()
    {
        // Drops the chosen segments as well as the offset and the freeze. The suppression of live
        // events stays as it was.
        debugProgressionData.Reset();
        SendDebugData();
        // Comes after the reset, so the clean-up runs with the clock already put back.
        liveEventsProgression.Cheat_RemoveAllNonActiveLiveEvents();
        // Has to come before SyncGameState, so that the skip is in place when that synchronisation
        // starts.
        gameServices.SkipNextDiscrepancyCheck();
        gameServices.SyncGameState();
        Save();
    }

    public void FreezeTime()
    {
        // FreezeTime answers false when the clock already stands, and then nothing is sent or
        // saved. Otherwise the current server time is kept as the stopped time and the offset
        // becomes 0.
        if (debugProgressionData.FreezeTime()) SendAndSave();
    }

    public void UnfreezeTime()
    {
        // The stopped time becomes an offset from the real one. Stopped at 12:00 and released at
        // 12:10, the clock runs on from 12:00 with an offset of -600 seconds. Fractions of a
        // second are cut off.
        if (debugProgressionData.UnfreezeTime()) SendAndSave();
    }

    public void SetSuppressLiveEvents(bool suppressLiveEvents) => Change(() => debugProgressionData.SetLiveEventSuppression(suppressLiveEvents));
    /// <summary>
    /// A null lock is stored under the group and sent as such. That differs from
    /// RemoveSegmentGroup, which takes the group's entry out altogether.
    /// </summary>
    public void AssignSegmentGroup(string lockConfigGroupId, string? assignedLockId) =>
        Change(() => debugProgressionData.AssignSegmentGroup(lockConfigGroupId, assignedLockId));
    public void RemoveSegmentGroup(string lockConfigGroupId) => Change(() => debugProgressionData.RemoveSegmentGroup(lockConfigGroupId));

    public string LoginAsOtherUser(UserDebugLoginInfo? userDebugLoginInfo)
    {
        // The pattern also catches a null object and null fields, so the code below can rely on
        // three texts that are not empty.
        if (userDebugLoginInfo is not { environment.Length: > 0, userId.Length: > 0, clientSecret.Length: > 0 }) return "Login data has some missing information.";
        string? environment = debugSettings.GetEnvironmentUrlPart();
        // The account belongs to one environment, so the login is only passed on when both names
        // are exactly equal, including upper and lower case. A missing current environment counts
        // as different.
        if (userDebugLoginInfo.environment != environment)
        {
            return $"Trying to log into an environment({userDebugLoginInfo.environment}) that you are currently not playing towards ({environment})";
        }
        gameServices.Debug_LoginExistingUser(userDebugLoginInfo.userId, userDebugLoginInfo.clientSecret);
        // Says that the checks passed and the login was handed on, not that it has succeeded.
        return "";
    }

    /// <summary>
    /// The text is JSON with the field names of UserDebugLoginInfo, so it can be read back into
    /// that class. Other builds get an empty text before the secret is even fetched.
    /// </summary>
    public string GetLoginInfoToShare() => !isDevBuild ? "" : JsonConvert.SerializeObject(new UserDebugLoginInfo
    {
        environment = debugSettings.GetEnvironmentUrlPart(), userId = gameServices.GetUserId(), clientSecret = gameServices.Debug_GetClientSecret(),
    });

    public void CompareUnitPowerWithServer(List<string> unitIds, Action<Error?>? onComplete)
    {
        // The same list serves the request and the later comparison. The ids must be distinct,
        // because ToDictionary throws on a repeated key.
        List<IUnitModel> units = unitIds.ConvertAll(unitProgression.GetUnit);
        // Items and inventory go out empty, as do the items of each unit, so the request carries
        // no equipment.
        gameEventService.Debug_GetUnitStats(units.ToDictionary(unit => unit.Id, ToPlayerState), new() { items = [], inventory = [] }, Rarity.Legendary, (answer, error) =>
        {
            if (error != null)
            {
                onComplete?.Invoke(error);
                return;
            }
            bool areAllEqual = true;
            foreach (IUnitModel unit in units)
            {
                // Read when the answer arrives, so a unit that was changed in the meantime is
                // compared with its new power.
                int power = unit.GetPower();
                // A missing answer, unit list or unit gives null, which equals no number. It is
                // therefore counted as a mismatch and logged as "none".
                int? serverPower = answer?.units?.GetValueOrDefault(unit.Id)?.power;
                if (serverPower == power)
                {
                    logger.Log($"Power matching for unit: {unit.Id} ({power})", LogLevel.Info);
                    continue;
                }
                // The loop goes on after a mismatch, so that the log names each unit that differs.
                areAllEqual = false;
                logger.Log(
                    $"POWER MISMATCH. Power mismatch for unit: {unit.Id}, client power: {power}, server power: {serverPower?.ToString() ?? "none"}", LogLevel.Error);
            }
            // Null stands for full agreement, which an empty list of units also yields. The error
            // itself only points to the log.
            onComplete?.Invoke(areAllEqual ? null : new() { errorCode = "ERROR", message = "See logs" });
        });
    }

    /// <summary>
    /// Takes the levels and experience from the unit's model, but the upgrades from the saved data
    /// under the same id.
    /// </summary>
    private UnitPlayerStateDto ToPlayerState(IUnitModel unit) => new()
    {
        rank = unit.GetRank(), progressionIndex = unit.GetCurrentProgressionLevel(), xpLevel = unit.GetXp().CurrentLevel.GetValue(), xp = unit.GetXp().CurrentXp,
        primaryAbility = unit.GetPrimaryAbility().Level.GetValue(), secondaryAbility = unit.GetSecondaryAbility().Level.GetValue(),
        upgrades = unitProgressionData.GetUnit(unit.Id).upgrades, items = [],
    };

    /// <summary>
    /// The change must run before the sending, because SendDebugData reads the fields afresh.
    /// </summary>
    private void Change(Action change)
    {
        change();
        SendAndSave();
    }

    private void SendAndSave()
    {
        SendDebugData();
        Save();
    }

    /// <summary>
    /// Sends the whole state on each call, not just what changed. A running clock is sent as a null
    /// timestamp.
    /// </summary>
    private void SendDebugData() => gameEventService.SetDebugData(
        debugProgressionData.offsetBySeconds, debugProgressionData.frozenInTimeAt?.ToMillisecondTimestamp<Server>(), debugProgressionData.segments,
        debugProgressionData.suppressLiveEventEvaluation);

    private void Save() => userProgressionSave.Save(UserProgressionSaveType.All);
}
