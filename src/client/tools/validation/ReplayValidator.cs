using System.Diagnostics;
using System.Globalization;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>The result of repeating a battle: whether it went the same way, and how certain that is.</summary>
public sealed class ValidationResult
{
    public bool IsValid { get; set; } = true;
    public string? Reason { get; set; }
    public float Confidence { get; set; }
    public List<InvalidMessage>? InvalidMessages { get; set; }
    public string? ValidationOutputStream { get; set; }
    public string? ReplayOutputStream { get; set; }

    /// <summary>The output of each step.</summary>
    public List<string>? ValidationOutputStreams { get; set; }

    /// <inheritdoc cref="ValidationOutputStreams"/>
    public List<string>? ReplayOutputStreams { get; set; }
    public List<RngEvent>? ValidationRngEvents { get; set; }
    public List<RngEvent>? ReplayRngEvents { get; set; }
    public IMatchState? StateAtEndOfReplay { get; set; }

    /// <summary>Raises the certainty with its reason. If two findings are equally certain, the first reason stays.</summary>
    public void IncreaseConfidenceTo(float confidence, string reason)
    {
        if (confidence > Confidence) (Confidence, Reason) = (confidence, reason);
    }
}

/// <param name="State">The state of the repeated battle.</param>
public sealed record BattleResult(IMatchState State, ValidationResult ValidationResult);

public sealed class ReplayResult
{
    /// <summary>Whether it is a battle of a tutorial. Tutorials change units from outside the battle, so it can't be validated.</summary>
    public bool IsTutorialBattle { get; set; }

    /// <summary>Null for a tutorial battle.</summary>
    public BattleResult? BattleResult { get; set; }
}

public enum ValidationStep { All, Deserialize, Initialize, Run, CompareOutputStreams, CompareRngEvents, ValidateBattleOutput }

/// <summary>The time that each step took, in whole milliseconds.</summary>
public sealed class ValidationRunTimes : Dictionary<ValidationStep, long>
{
    private readonly Dictionary<ValidationStep, Stopwatch> _stopwatches = [];

    public void Start(ValidationStep step) => _stopwatches[step] = Stopwatch.StartNew();

    public void Stop(ValidationStep step)
    {
        if (_stopwatches.Remove(step, out var stopwatch)) this[step] = stopwatch.ElapsedMilliseconds;
    }
}

/// <summary>Repeats a recorded battle and compares its output and its random numbers. Several threads may share one validator.</summary>
/// <param name="runSimulationRequests">Whether the simulations that the player's device asked for are repeated as well.</param>
/// <param name="maxAiSteps">The greatest number of computers' turns between two recorded steps; null for enough turns for a whole battle without people.</param>
public sealed class ReplayValidator(IKalnLogger logger, bool runSimulationRequests, ITimeSource? timeSource, int? maxAiSteps = null)
{
    private const float ValidConfidence = 1, InvalidMessagesConfidence = 0.4f, DifferingOutputStreamConfidence = 0.3f, DifferingRandomNumbersConfidence = 0.5f;

    /// <summary>Texts in the output of recorded battles that are known to go another way.</summary>
    private static readonly string[] _knownBattleStreamBugs = [];

    public (ReplayResult Result, ValidationRunTimes Times) RunReplay(Replay? replay)
    {
        ValidationRunTimes times = new();
        if (IsTutorialBattle(replay!)) return (new() { IsTutorialBattle = true }, times);

        times.Start(ValidationStep.Initialize);
        ReplayRunner runner = new(logger, replay!, timeSource, maxAiSteps ?? ReplayRunner.WholeBattle);
        var messages = runner.AddMessageValidator();
        runner.InitializeBattle();
        times.Stop(ValidationStep.Initialize);
        times.Start(ValidationStep.Run);
        runner.RunAllSteps(runSimulationRequests, runRemainingAi: true);
        times.Stop(ValidationStep.Run);

        var repeated = runner.GetValidationReplay()!;
        ValidationResult result = new() { StateAtEndOfReplay = runner.GetState().Copy() };
        if (runner.Failure is { } failure) messages.GetInvalidMessages().Add(failure);
        if (messages.GetInvalidMessages() is { Count: > 0 } invalid)
        {
            result.InvalidMessages = invalid;
            Fail(result, InvalidMessagesConfidence, "INVALID_MESSAGES");
        }
        if (Measure(ValidationStep.CompareOutputStreams, CompareOutputStreams) || Measure(ValidationStep.CompareRngEvents, CompareRngEvents))
        {
            result.IsValid = true;
            result.IncreaseConfidenceTo(ValidConfidence, "KNOWN_BUG");
        }
        else if (result.IsValid)
        {
            result.IncreaseConfidenceTo(ValidConfidence, "VALID");
        }
        return (new() { BattleResult = new(runner.GetState(), result) }, times);

        bool Measure(ValidationStep step, Func<Replay, Replay, ValidationResult, bool> compare)
        {
            times.Start(step);
            try
            {
                return compare(replay!, repeated, result);
            }
            finally
            {
                times.Stop(step);
            }
        }
    }

    private static bool IsTutorialBattle(Replay replay) =>
        replay.MetaData?.Mode == GameMode.Campaign && replay.Messages.Exists(step => step.InputMessage is AddUnitBonusMessage);

    /// <returns>Whether the difference is a known one.</returns>
    private static bool CompareOutputStreams(Replay replay, Replay repeated, ValidationResult result)
    {
        var recorded = replay.GetWholeBattleOutputStream();
        if (recorded == "" && replay.Messages.Count == 0) return false;
        if (_knownBattleStreamBugs.Any(recorded.Contains)) return true;
        var stream = repeated.GetWholeBattleOutputStream();
        // Only the beginning is compared, as the recording may have been cut off.
        if (!stream.StartsWith(recorded, StringComparison.Ordinal)) Fail(result, DifferingOutputStreamConfidence, "DIFFERING_OUTPUT_STREAM");
        (result.ValidationOutputStream, result.ReplayOutputStream) = (stream, recorded);
        (result.ValidationOutputStreams, result.ReplayOutputStreams) = (Streams(repeated), Streams(replay));
        return false;

        static List<string> Streams(Replay replay) => replay.Messages.ConvertAll(step => step.OutputStream);
    }

    /// <returns>Whether the difference is a known one.</returns>
    private static bool CompareRngEvents(Replay replay, Replay repeated, ValidationResult result)
    {
        var comparison = RngEventComparer.CompareRngEvents(replay, result, repeated);
        if (!comparison.FoundDifferentRngEvents) return false;
        if (comparison.IsKnownBug) return true;
        if (comparison.IsFloatInaccuracy)
        {
            result.IsValid = true;
            result.IncreaseConfidenceTo(ValidConfidence, "DIFFERING_RANDOM_NUMBERS_FLOAT_INACCURACY");
        }
        else
        {
            Fail(result, DifferingRandomNumbersConfidence, "DIFFERING_RANDOM_NUMBERS");
        }
        return false;
    }

    private static void Fail(ValidationResult result, float confidence, string reason)
    {
        result.IsValid = false;
        result.IncreaseConfidenceTo(confidence, reason);
    }
}

public readonly record struct RngEventComparerResult(bool FoundDifferentRngEvents)
{
    public bool IsKnownBug { get; init; }
    public bool IsFloatInaccuracy { get; init; }
}

/// <summary>Finds the first random number that differs between two runs of a battle, and the kind of the difference.</summary>
public static class RngEventComparer
{
    private const decimal Inaccuracy = 0.001m;

    /// <summary>Methods that are known to use other random numbers when they are repeated.</summary>
    private static readonly string[] _knownRngBugs = [];

    public static RngEventComparerResult CompareRngEvents(Replay replay, ValidationResult validationResult, Replay validationReplay)
    {
        var repeated = validationResult.ValidationRngEvents = validationReplay.GetWholeBattleRngEvents();
        var recorded = validationResult.ReplayRngEvents = replay.GetWholeBattleRngEvents();
        for (var i = 0; i < recorded.Count; i++)
        {
            var expected = recorded[i];
            // A computer whose turn was interrupted may have used random numbers for moves that were never made.
            if (i == repeated.Count) return new(expected.StackTrace?.Contains("KalnBattle.AI", StringComparison.Ordinal) != true);
            if (repeated[i] == expected) continue;
            if (_knownRngBugs.Any(bug => expected.StackTrace?.Contains(bug, StringComparison.Ordinal) == true)) return new(true) { IsKnownBug = true };
            return new(true) { IsFloatInaccuracy = IsInaccurate(Parse(expected.Output), Parse(repeated[i].Output)) || IsInaccurate(SumOfInput(expected.Event), SumOfInput(repeated[i].Event)) };
        }
        return default;
    }

    private static bool IsInaccurate(decimal? one, decimal? other) => one - other is { } difference && Math.Abs(difference) is > 0 and < Inaccuracy;

    private static decimal? SumOfInput(string text)
    {
        decimal? sum = null;
        foreach (var piece in text.Replace(",", "").Replace(")", "").Split(' '))
            if (piece.Contains('.') && Parse(piece) is { } number) sum = (sum ?? 0) + number;
        return sum;
    }

    private static decimal? Parse(string text) =>
        decimal.TryParse(text, NumberStyles.AllowLeadingSign | NumberStyles.AllowDecimalPoint | NumberStyles.AllowLeadingWhite | NumberStyles.AllowTrailingWhite, CultureInfo.InvariantCulture, out var number)
            ? number : null;
}

/// <summary>Finds the first difference between two texts.</summary>
public sealed class TextComparer(string? text1, string? text2)
{
    private string[]? _lines1, _lines2;

    /// <summary>Returns the shared lines and the rest of both texts. Every line ends with a line break.</summary>
    public (string Shared, string Rest1, string Rest2) FindLineDifferences()
    {
        _lines1 ??= (text1 ?? "").Split('\n');
        _lines2 ??= (text2 ?? "").Split('\n');
        var shared = _lines1.AsSpan().CommonPrefixLength(_lines2);
        return (Join(_lines1[..shared]), Join(_lines1[shared..]), Join(_lines2[shared..]));

        static string Join(string[] lines) => string.Concat(lines.Select(line => line + "\n"));
    }
}
