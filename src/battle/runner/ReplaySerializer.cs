/*
 * Turns recorded battles into text and back. SerializeReplay copies the replay into a ReplayDto,
 * whose nested dtos hold plain fields, and writes it as JSON, then Gzip, then Base64.
 * DeserializeReplay runs that path backwards and lets ToReplay rebuild the live objects. Input
 * messages and interactions are stored as JSON strings inside the outer JSON, so each is parsed on
 * its own during that last step. The dtos take over several lists and objects by reference, so a
 * dto and its replay should not be changed independently.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <param name="Error">The error text; null when the replay was read.</param>
public readonly record struct ReplayDeserializationResult(Replay? Replay, ReplayDto? ReplayDto, string? Json, string? Error);

/// <summary>Stores recorded battles as text: compressed JSON in Base64.</summary>
public static class ReplaySerializer
{
    /// <summary>
    /// Writing and reading of the outer JSON share these settings. The requests of a step are
    /// declared with an abstract class, which Json.NET cannot create without the converter. The
    /// inner JSON of messages does not use them.
    /// </summary>
    private static readonly JsonSerializerSettings _settings = new() { Converters = [new SimulationRequestMessageConverter()] };

    /// <param name="replay">The replay, which is not changed.</param>
    /// <param name="optimize">Whether the board is left out. The reader then has to know it by its id.</param>
    public static string SerializeReplay(Replay replay, bool optimize)
    {
        // OptimizeReplay assigns new values to the replay it gets, so it works on this clone and
        // the caller's replay keeps its board.
        replay = replay.ShallowClone();
        if (optimize) OptimizeReplay(replay);
        return Convert.ToBase64String(ZipUtil.GzipCompress(JsonConvert.SerializeObject(new ReplayDto(replay), _settings)));
    }

    /// <summary>Reads the text of <see cref="SerializeReplay"/>, or its plain JSON. It never throws; the result describes the error and where it happened.</summary>
    /// <param name="base64DataString">The text.</param>
    /// <param name="verifyBattleVersion">The only accepted version of the battle; null accepts all.</param>
    public static ReplayDeserializationResult DeserializeReplay(string base64DataString, string? verifyBattleVersion = null)
    {
        // Names the step in progress. It is set before each step that can fail, so that the catch
        // block can put it in front of the exception text.
        var stage = "Init";
        string? json = null;
        ReplayDto? dto = null;
        try
        {
            // The trim lets plain JSON with leading blanks be recognized by its brace. A null text
            // also fails here, within the try, and is reported with the stage "Init".
            json = base64DataString.Trim();
            // A brace is no Base64 character, so it is enough to tell plain JSON from compressed
            // text.
            if (!json.StartsWith('{'))
            {
                stage = "Converting from Base64";
                var compressed = Convert.FromBase64String(base64DataString);
                stage = "Decompressing Gzip";
                json = ZipUtil.GzipDecompress(compressed);
            }
            if (verifyBattleVersion != null)
            {
                stage = "Checking battleVersion is as expected: " + verifyBattleVersion;
                // Reads just the metadata, so that a replay of another version is refused before
                // its messages are parsed. A missing version becomes the word "null": with "1.2"
                // expected, the error then says that version (null) is not the expected (1.2).
                var version = ForeignJson.Read<OnlyMetaDataReplayDto>(json, _settings)?.MetaData?.BattleVersion ?? "null";
                if (version != verifyBattleVersion)
                    return new() { Error = $"Replay battleVersion ({version}) is not the expected ({verifyBattleVersion})" };
            }
            stage = "Deserializing Json";
            // A null result becomes an exception, so that it takes the same way out as any other
            // error. Once dto is assigned, the catch block treats the JSON as readable.
            dto = ForeignJson.Read<ReplayDto>(json, _settings) ?? throw new JsonSerializationException("The text holds no replay");
            stage = "Creating Replay Object";
            return new(dto.ToReplay(), dto, json, null);
        }
        catch (Exception e)
        {
            var error = $"{stage}\n{e}";
            // With a dto, the failure came from ToReplay, for instance from a step without a
            // message. The dto and the JSON are then returned next to the error, so the caller can
            // still inspect them. Before that point the result holds the error alone.
            return dto == null ? new() { Error = error } : new(null, dto, json, error);
        }
    }

    /// <summary>
    /// Replaces the board by its id, in the replay that is passed in. Without a configuration or a
    /// board, BoardId keeps its value.
    /// </summary>
    public static void OptimizeReplay(Replay replay)
    {
        if (replay.BattleConfiguration is not { } configuration) return;
        // The configuration may be shared with the replay from which this one was cloned, so the
        // board is removed from a clone of it.
        replay.BattleConfiguration = configuration = configuration.ShallowClone();
        if (configuration.Board == null) return;
        replay.BoardId = configuration.Board.Id;
        configuration.Board = null!;
        configuration.Tiles = null!;
    }
}

/// <summary>The part of a stored replay that describes the battle.</summary>
public class OnlyMetaDataReplayDto
{
    /// <summary>
    /// Sits in the base class so that the version check can read it without the rest of the replay.
    /// </summary>
    public ReplayMetaData? MetaData;
}

/// <summary>The stored form of a replay.</summary>
public class ReplayDto : OnlyMetaDataReplayDto
{
    public int RngSeed;
    public float? BattleSpeed;
    public BattleConfiguration? BattleConfiguration;
    /// <summary>
    /// The starting actions are kept outside the configuration, because each is an input message of
    /// its own class and needs the stored form of ReplayMessageDto. ToReplay puts them back.
    /// </summary>
    public List<ReplayMessageDto>? BattleConfigStartingActions = [];
    public string? BoardId;
    public List<PlayerId>? RecordedPlayerIds;
    public List<ReplayStepDto>? Messages;
    public List<ReplayInteractionDto>? Interactions;
    public ReplayBattleResultDto? BattleResult;

    /// <summary>The start time in ticks of 100 nanoseconds.</summary>
    public long? StartingTimestamp;

    public ReplayDto() { }

    /// <summary>
    /// Copies the replay without changing it. Missing messages and interactions become empty lists,
    /// and a missing result becomes a dto with no values.
    /// </summary>
    public ReplayDto(Replay replay)
    {
        MetaData = replay.MetaData;
        RngSeed = replay.RngSeed;
        BattleSpeed = replay.Speed;
        BoardId = replay.BoardId;
        RecordedPlayerIds = replay.RecordedPlayerIds;
        StartingTimestamp = replay.StartingTimestamp;
        if (replay.BattleConfiguration is { } configuration)
        {
            BattleConfigStartingActions = configuration.StartingActions.ConvertAll(action => new ReplayMessageDto(action));
            BattleConfiguration = configuration.ShallowClone();
            // The clone gets a new list. Clearing the existing one would also empty the list that
            // a shallow clone shares with the replay.
            BattleConfiguration.StartingActions = [];
        }
        Messages = replay.Messages?.ConvertAll(step => new ReplayStepDto(step)) ?? [];
        Interactions = replay.Interactions?.ConvertAll(interaction => new ReplayInteractionDto(interaction)) ?? [];
        BattleResult = new(replay.Result);
    }

    /// <summary>
    /// Rebuilds the replay, and throws when a message cannot be rebuilt. The configuration is
    /// handed over, not copied, so this dto's configuration receives the starting actions as well.
    /// </summary>
    public Replay ToReplay()
    {
        // Without a stored start, the time of the first step counts as the start, or 0 when there
        // are no steps. Steps at 500 and 800 thus give a start of 500.
        var start = StartingTimestamp ?? (Messages is [var first, ..] ? first.Timestamp : 0);
        var replay = new Replay
        {
            RngSeed = RngSeed,
            Speed = BattleSpeed,
            MetaData = MetaData,
            BattleConfiguration = BattleConfiguration,
            BoardId = BoardId,
            RecordedPlayerIds = RecordedPlayerIds,
            StartingTimestamp = start,
            Messages = Messages?.ConvertAll(step => step.ToReplayStep(start)) ?? [],
            Interactions = Interactions?.ConvertAll(interaction => interaction.ToInteraction()) ?? [],
            Result = BattleResult?.ToResult() ?? new(),
        };
        // The index is not stored, so it follows from the position: three steps get 0, 1 and 2.
        for (var i = 0; i < replay.Messages.Count; i++) replay.Messages[i].Index = i;
        if (BattleConfiguration != null) BattleConfiguration.StartingActions = BattleConfigStartingActions?.ConvertAll(action => action.GetInputMessage()) ?? [];
        return replay;
    }

    public override string ToString() => $"{MetaData}, {BoardId}, MessageCount: {Messages?.Count ?? 0}";
}

/// <summary>
/// One input message together with the output, random draws and queries that were recorded after
/// it.
/// </summary>
public class ReplayStepDto
{
    public ReplayMessageDto? Message;
    public long Timestamp;
    public string? OutputStream;
    public List<RngEvent>? RngEvents;
    public List<BaseSimulationRequestMessage>? SimulationRequestMessages;

    public ReplayStepDto() { }

    /// <summary>
    /// The lists are taken over by reference, so the dto shows later changes to those of the step.
    /// </summary>
    public ReplayStepDto(ReplayStep step)
    {
        Message = new(step.InputMessage!);
        Timestamp = step.Timestamp;
        OutputStream = step.OutputStream;
        RngEvents = step.RngEvents;
        SimulationRequestMessages = step.SimulationRequestMessages;
    }

    /// <summary>
    /// The start time comes from the whole replay, because a stored step has only its own time.
    /// Missing output and requests become empty values, since ReplayRunner compares the output and
    /// loops over the requests; missing draws stay null.
    /// </summary>
    public ReplayStep ToReplayStep(long startingTimestamp) => new(
        Message?.GetInputMessage() ?? throw new FormatException("A step has no message"), Timestamp, startingTimestamp)
    {
        OutputStream = OutputStream ?? "",
        RngEvents = RngEvents,
        SimulationRequestMessages = SimulationRequestMessages ?? [],
    };

    public override string ToString() => $"{Timestamp}ms {Message}";
}

/// <summary>
/// Json.NET writes enums as numbers by default, so a number in use must keep its meaning for stored
/// replays. The value 9 is not assigned.
/// </summary>
public enum ReplayMessageType
{
    None = 0, AddUnit = 1, RemoveUnit = 2, MoveUnit = 3, PickUnit = 4, StartBattle = 5, EndTurn = 6, Surrender = 7, ActiveAbility = 8, FinishUnitTurn = 10,
    AddTileEffect = 11, RemoveTileEffect = 12, KillUnit = 13, ModifyStat = 14, ResetActiveAbility = 15, AddUnitBonus = 16, StartTurn = 17, AddMachine = 18,
    SetAmmoMessage = 19, SkipToNextWave = 20, DraftReroll = 21, DestroyMachine = 22, CheatReinforcement = 23, CheatMove = 24, CheatTransformUnitRarity = 25,
}

/// <summary>
/// Starts at 1, so an interaction stored without a type reads as 0, which GetInputMessage rejects.
/// </summary>
public enum InteractionMessageType { Emote = 1 }

/// <summary>The stored form of an input message. Its type is only informative, because the reader uses the JSON.</summary>
public class ReplayMessageDto
{
    /// <summary>
    /// The lookup uses the exact class, so a class derived from one of these is not found and gets
    /// None. A message without an entry is still stored completely, because reading relies on its
    /// JSON.
    /// </summary>
    private static readonly Dictionary<Type, ReplayMessageType> _messageTypes = new()
    {
        { typeof(AddUnitMessage), ReplayMessageType.AddUnit }, { typeof(RemoveUnitMessage), ReplayMessageType.RemoveUnit },
        { typeof(MoveUnitMessage), ReplayMessageType.MoveUnit }, { typeof(PickUnitMessage), ReplayMessageType.PickUnit },
        { typeof(StartBattleMessage), ReplayMessageType.StartBattle }, { typeof(EndTurnMessage), ReplayMessageType.EndTurn },
        { typeof(SurrenderMessage), ReplayMessageType.Surrender }, { typeof(ActiveAbilityMessage), ReplayMessageType.ActiveAbility },
        { typeof(FinishUnitTurnMessage), ReplayMessageType.FinishUnitTurn }, { typeof(AddTileEffectMessage), ReplayMessageType.AddTileEffect },
        { typeof(RemoveTileEffectMessage), ReplayMessageType.RemoveTileEffect }, { typeof(KillUnitMessage), ReplayMessageType.KillUnit },
        { typeof(ModifyStatMessage), ReplayMessageType.ModifyStat }, { typeof(ResetActiveAbilityMessage), ReplayMessageType.ResetActiveAbility },
        { typeof(AddUnitBonusMessage), ReplayMessageType.AddUnitBonus }, { typeof(StartTurnMessage), ReplayMessageType.StartTurn },
        { typeof(AddMachineMessage), ReplayMessageType.AddMachine }, { typeof(SetAmmoMessage), ReplayMessageType.SetAmmoMessage },
        { typeof(SkipToNextWaveMessage), ReplayMessageType.SkipToNextWave }, { typeof(RerollDraftOptionMessage), ReplayMessageType.DraftReroll },
        { typeof(DestroyMachineMessage), ReplayMessageType.DestroyMachine }, { typeof(CheatReinforcementMessage), ReplayMessageType.CheatReinforcement },
        { typeof(CheatMoveUnitMessage), ReplayMessageType.CheatMove },
        { typeof(CheatTransformUnitRarityMessage), ReplayMessageType.CheatTransformUnitRarity },
    };

    public ReplayMessageType MessageType;
    public string? MessageJson;

    public ReplayMessageDto() { }

    /// <summary>
    /// The type is that of the inner message when a player message wraps one: an
    /// ExternalPlayerMessage around an EndTurnMessage gets EndTurn.
    /// </summary>
    public ReplayMessageDto(IInputMessage message)
    {
        // Messages of test scenes have no type.
        MessageType = _messageTypes.GetValueOrDefault((message is ExternalPlayerMessage { Message: { } inner } ? inner : message).GetType());
        // Serializes the outer message, so that the wrapper is there again after reading.
        // ReplayRecorder and ReplayRunner both work with the wrapped form.
        MessageJson = JsonConvert.SerializeObject(message);
    }

    public IInputMessage GetInputMessage() =>
        ForeignJson.Read<IInputMessage>(MessageJson ?? "") ?? throw new FormatException("A message is empty");

    public override string ToString() => $"{(int)MessageType} {MessageJson}";
}

public class ReplayInteractionDto
{
    public ReplayInteractionMessageDto? Message;
    public long Timestamp;

    public ReplayInteractionDto() { }

    public ReplayInteractionDto(ReplayInteraction interaction) => (Message, Timestamp) = (new(interaction.InteractionMessage!), interaction.Timestamp);

    /// <summary>
    /// A missing message gives an interaction with a null message, whereas a step without one
    /// throws. The time is passed on unchanged.
    /// </summary>
    public ReplayInteraction ToInteraction() => new() { InteractionMessage = Message?.GetInputMessage(), Timestamp = Timestamp };
    public override string ToString() => $"{Timestamp}ms {Message}";
}

/// <summary>
/// Emotes are the one kind handled here. Another kind needs its own value in
/// InteractionMessageType, a choice in the constructor and a branch in GetInputMessage.
/// </summary>
public class ReplayInteractionMessageDto
{
    public InteractionMessageType MessageType;
    public string? MessageJson;

    public ReplayInteractionMessageDto() { }

    public ReplayInteractionMessageDto(IInteractionMessage message) => (MessageType, MessageJson) = (InteractionMessageType.Emote, JsonConvert.SerializeObject(message));

    /// <summary>
    /// An unknown type throws, and because ToReplay converts the whole list, one such interaction
    /// makes the replay unreadable.
    /// </summary>
    public IInteractionMessage? GetInputMessage() => MessageType == InteractionMessageType.Emote
        ? ForeignJson.Read<EmoteMessage>(MessageJson ?? "")
        : throw new FormatException($"There is no interaction of kind {MessageType}");

    public override string ToString() => $"{(int)MessageType} {MessageJson}";
}

public class ReplayBattleResultDto
{
    public string? EndReason;
    public ReplayScoreDto? Score;
    public List<ReplayUnitDefeatedDto>? UnitsDefeated;

    public ReplayBattleResultDto() { }

    /// <summary>
    /// A null result leaves the fields null. Otherwise Score is created even when the result has no
    /// score, so after reading there is a score object whose SurvivalScore is null.
    /// </summary>
    public ReplayBattleResultDto(ReplayBattleResult? result)
    {
        if (result == null) return;
        EndReason = result.EndReason;
        Score = new() { SurvivalScore = result.Score?.SurvivalScore is { } score ? new(score) : null };
        UnitsDefeated = result.UnitsDefeated?.ConvertAll(unit => new ReplayUnitDefeatedDto(unit)) ?? [];
    }

    public ReplayBattleResult ToResult() => new()
    {
        EndReason = EndReason,
        Score = Score == null ? null : new() { SurvivalScore = Score.SurvivalScore?.ToSurvivalScore() },
        UnitsDefeated = UnitsDefeated?.ConvertAll(unit => unit.ToUnitDefeated()),
    };
}

public class ReplayScoreDto
{
    public ReplaySurvivalScoreBreakdownDto? SurvivalScore;
}

/// <summary>
/// The field names are the keys in the JSON, so a renamed field no longer picks up the value in
/// stored replays.
/// </summary>
public class ReplaySurvivalScoreBreakdownDto
{
    public int total;
    public int kills;
    public int damage;
    public int waves;
    public int skipTurns;

    public ReplaySurvivalScoreBreakdownDto() { }

    public ReplaySurvivalScoreBreakdownDto(ReplaySurvivalScoreBreakdown score) =>
        (total, kills, damage, waves, skipTurns) = (score.total, score.kills, score.damage, score.waves, score.skipTurns);

    public ReplaySurvivalScoreBreakdown ToSurvivalScore() => new() { total = total, kills = kills, damage = damage, waves = waves, skipTurns = skipTurns };
}

public class ReplayUnitDefeatedDto
{
    public string? ConfigId;

    public ReplayUnitDefeatedDto() { }

    public ReplayUnitDefeatedDto(ReplayUnitDefeated unit) => ConfigId = unit.ConfigId;

    public ReplayUnitDefeated ToUnitDefeated() => new() { ConfigId = ConfigId };
}
