/*
 * Decides by text alone whether a message goes to the log file. A message is held back if it
 * equals a known text, starts with a known prefix or contains a known fragment.
 * TarvoLogMessageReceivedHandler asks this just before it writes to the file, so a rejected
 * message is missing there but still goes through the crash handling that follows.
 */
namespace KalnClient;

/// <summary>Keeps frequent but meaningless messages of the engine out of the log file.</summary>
public static class LogToFileMessageFilter
{
    /// <summary>
    /// These must match completely, including case, full stop and line breaks, which is why one
    /// text is listed with both kinds of line ending. "Animator has not been initialized" without
    /// its full stop would be logged.
    /// </summary>
    private static readonly HashSet<string> _texts =
    [
        "There are no audio listeners in the scene. Please ensure there is always one audio listener in the scene",
        "Object is set to Optimize Game Object but does not have an Avatar, Animation will not play.",
        "The loaded level has a different lightmaps mode than the current one. Current: Directional. Loaded: Non-Directional. Will use: Directional.",
        "target validation failed. destroying the tween to avoid errors. Target type: " + typeof(Engine.RectTransform).FullName,
        "target validation failed. destroying the tween to avoid errors. Target type: " + typeof(Engine.Transform).FullName,
        "Animator has not been initialized.",
        "BestFit is only supported for dynamic fonts. Font 'Norse heavy SDF' is not dynamic.",
        "Font size and style overrides are only supported for dynamic fonts. Font 'Norse heavy SDF' is not dynamic.",
        "Font size and style overrides are only supported for dynamic fonts.",
        "an effect is played with COLOR FULLY TRANSPARENT: ScaleContainer",
        "Animator is not playing an AnimatorController",
        "The referenced script (Unknown) on this Behaviour is missing!",
        "The file 'none' is corrupted!",
        "The file 'none' is corrupted! Remove it and launch the engine again!\n[Position out of bounds!]",
        "The file 'none' is corrupted! Remove it and launch the engine again!\r\n[Position out of bounds!]",
        "Particle System is trying to spawn on a mesh with zero surface area",
    ];

    /// <summary>
    /// For messages whose end varies. An empty entry here or among the fragments would match every
    /// message and leave the file empty.
    /// </summary>
    private static readonly string[] _prefixes =
    [
        "Coroutine couldn't be started because the the game object",
        "No mesh data available for mesh",
        "TerrainData is missing splat texture",
    ];

    private static readonly string[] _fragments =
    [
        "requires Read/Write Enabled to be set in the importer to work on the particle system shape module",
        "is not readable for SetColor",
        "has no vertex colors.",
    ];

    /// <summary>
    /// Null is rejected, while an empty message passes, as it matches no entry. The set lookup
    /// comes first and spares the scans for exact matches.
    /// </summary>
    public static bool ShouldLogMessageToFile(string? message) =>
        message != null
        && !_texts.Contains(message)
        && !_prefixes.Any(prefix => message.StartsWith(prefix, StringComparison.Ordinal))
        && !_fragments.Any(message.Contains);
}
