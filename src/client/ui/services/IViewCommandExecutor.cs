using System.Runtime.CompilerServices;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Carries out what buttons ask for. An operation that nobody has built yet has a body here; <see cref="ViewCommandExecutor"/> replaces it with a method of the same name.
/// </summary>
public partial interface IViewCommandExecutor
{
    [ThreadStatic] private static HashSet<string>? missing;

    /// <summary>Says once that an operation is missing, and goes on with what waits for its end.</summary>
    protected static void Missing(Action? then = null, [CallerMemberName] string operation = "")
    {
        if ((missing ??= []).Add(operation)) KalnViewLogger.Log($"{operation} is not there yet", LogTopic.UI, LogLevel.Warning);
        // The game itself asks for these, also in the frame of a tap that leads into a battle.
        if (then == null && !operation.EndsWith("IfNecessary", StringComparison.Ordinal)) ComingSoon.Tell();
        then?.Invoke();
    }

    /// <inheritdoc cref="Missing(Action, string)"/>
    /// <returns>What stands for nothing.</returns>
    protected static T Missing<T>(Action? then = null, [CallerMemberName] string operation = "")
    {
        Missing(then, operation);
        return default!;
    }

    void ShowTreasureBeachLootBagPopup(List<Reward> rewards) => Missing();

    // For developers
    void StartSandboxMatch(ISandboxBattleConfig sandboxConfig) => Missing();
    void StartEndlessMatches(IEndlessBattleConfig endlessConfig) => Missing();
}
