/*
 * Answers lookups of a name with a text or a number, for code such as TextComposition that fills
 * names into texts. A composite asks its sets in order; a null text or a false result means that a
 * set has no answer, so the next one is asked. Names that call functions are parsed anew at each
 * lookup, and no result is kept. The stacks of global values stand apart from the interface: they
 * are reached only through their own static methods and belong to the calling thread.
 */
namespace KalnCore;

/// <summary>Named values for texts. A number also chooses between the forms of a text.</summary>
public interface IStringReplaceParameters
{
    string? GetParameterValue(string parameterName);
    bool GetNumericParameterValue(string parameterName, out int numericValue);
}

public sealed class StringReplaceParameters : IStringReplaceParameters
{
    public readonly record struct NumericParam(int value, string stringValue);

    public readonly Dictionary<string, string?> stringParameters = [];
    public readonly Dictionary<string, NumericParam> numericParameters = [];

    public void AddParameter(string key, string? value) => stringParameters[key] = value;
    public void AddOrReplaceParameter(string key, string? value) => stringParameters[key] = value;
    /// <summary>
    /// A text stored under the same name stays, and GetParameterValue goes on preferring it to this
    /// number.
    /// </summary>
    public void AddOrReplaceParameter(string key, int value) => numericParameters[key] = new(value, value.ToString());

    /// <summary>
    /// Looks among the texts first. A text stored as null ends the search and hides a number of the
    /// same name.
    /// </summary>
    public string? GetParameterValue(string parameterName) =>
        stringParameters.TryGetValue(parameterName, out var text) ? text : numericParameters.TryGetValue(parameterName, out var number) ? number.stringValue : null;

    public bool GetNumericParameterValue(string parameterName, out int numericValue)
    {
        var found = numericParameters.TryGetValue(parameterName, out var number);
        // After a failed lookup the struct is the default one, so the caller gets 0.
        numericValue = number.value;
        return found;
    }

    /// <summary>
    /// Copies the entries into new dictionaries, so adding to the copy leaves this set as it is.
    /// </summary>
    public StringReplaceParameters Clone()
    {
        StringReplaceParameters copy = new();
        foreach (var (name, value) in stringParameters) copy.stringParameters[name] = value;
        foreach (var (name, value) in numericParameters) copy.numericParameters[name] = value;
        return copy;
    }
}

/// <summary>Several sets of values: the first set that knows a name answers.</summary>
public sealed class CompositeStringReplaceParameters(params IStringReplaceParameters[] parameters) : IStringReplaceParameters
{
    private readonly IReadOnlyList<IStringReplaceParameters> _paramsCollection = parameters;

    /// <summary>
    /// A set that holds the name with a null text is passed over like one that lacks it. Numbers
    /// are looked up separately, so the text and the number of one name may come from different
    /// sets.
    /// </summary>
    public string? GetParameterValue(string parameterName)
    {
        foreach (var set in _paramsCollection)
            if (set.GetParameterValue(parameterName) is { } value) return value;
        return null;
    }

    public bool GetNumericParameterValue(string parameterName, out int numericValue)
    {
        foreach (var set in _paramsCollection)
            if (set.GetNumericParameterValue(parameterName, out numericValue)) return true;
        numericValue = 0;
        return false;
    }
}

/// <summary>Values that functions compute: "eval:name(argument)", or "eval:name(argument)?text for true:text for false".</summary>
public sealed class FunctionalStringReplaceParameters(IKalnLogger kalnLogger) : IStringReplaceParameters
{
    private const string Call = "eval:";

    public readonly Dictionary<string, Func<string, string?>> StringFunctions = [];
    public readonly Dictionary<string, Func<string, int>> IntFunctions = [];

    public string? GetParameterValue(string parameterName)
    {
        if (Parse(parameterName) is not { } call || !StringFunctions.TryGetValue(call.Function, out var function)) return null;
        var result = function(call.Argument);
        // With "?yes:no" a result of "True" gives "yes"; without answers it gives "TRUE". Results
        // other than true and false, null included, pass through unchanged.
        return result?.ToUpper() switch { "TRUE" => call.True, "FALSE" => call.False, _ => result };
    }

    public bool GetNumericParameterValue(string parameterName, out int numericValue)
    {
        numericValue = 0;
        if (Parse(parameterName) is not { } call || !IntFunctions.TryGetValue(call.Function, out var function)) return false;
        numericValue = function(call.Argument);
        return true;
    }

    /// <summary>
    /// Splits "eval:has(key)?yes:no" into has, key, yes and no. An argument can contain neither '('
    /// nor '?', because both separate the pieces. Names without the prefix return null with no
    /// warning, as they may belong to another set.
    /// </summary>
    private (string Function, string Argument, string True, string False)? Parse(string parameterName)
    {
        if (!parameterName.StartsWith(Call, StringComparison.Ordinal)) return null;
        var pieces = parameterName[Call.Length..].Split('?');
        var call = pieces[0].Split('(');
        if (call.Length != 2 || !call[1].EndsWith(')'))
        {
            kalnLogger.Log($"A text calls no function: {parameterName}", LogLevel.Warning);
            return null;
        }
        // With "?yes" alone, the text for false is empty.
        var answers = pieces.Length > 1 ? pieces[1].Split(':') : ["TRUE", "FALSE"];
        return (call[0], call[1][..^1], answers[0], answers.Length > 1 ? answers[1] : "");
    }
}

/// <summary>Values for all texts of the view that is being built. Each push needs a pop.</summary>
public static class StringReplaceParametersGlobals
{
    public const string LiveEventId = "liveEventId";

    // One set for each thread, because tests run several games side by side.
    [field: ThreadStatic] private static Dictionary<string, Stack<string>> _globalParameterStack => field ??= [];

    /// <summary>
    /// Hides an earlier value of the same name until the matching pop, which must run on the same
    /// thread.
    /// </summary>
    public static void PushParameter(string parameter, string value)
    {
        if (!_globalParameterStack.TryGetValue(parameter, out var values)) _globalParameterStack[parameter] = values = [];
        values.Push(value);
    }

    public static void PopParameter(string parameter)
    {
        var values = _globalParameterStack[parameter];
        values.Pop();
        // An emptied stack has to go, because GetParameter peeks at whatever stack it finds, and
        // Peek throws on an empty one.
        if (values.Count == 0) _globalParameterStack.Remove(parameter);
    }

    public static string? GetParameter(string parameter) => _globalParameterStack.TryGetValue(parameter, out var values) ? values.Peek() : null;
}
