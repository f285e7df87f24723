using System.Globalization;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>A change to a part of a template.</summary>
public interface IUiComposerCommand;

/// <summary>Shows a text. Without a text the label is hidden.</summary>
public sealed record UiComposerTextCommand(string? parameter) : IUiComposerCommand;

/// <summary>Shows or hides the part or one of its children.</summary>
public sealed record UiComposerToggleCommand(string? parameter) : IUiComposerCommand;

/// <summary>Sets the width or height, by "w=" or "h=" and a number.</summary>
public sealed record UiComposerSizeCommand(string? parameter) : IUiComposerCommand
{
    public enum Direction { Width = 0, Height = 1 }
}

/// <summary>Sets a padding, by "left=", "right=", "top=" or "bottom=" and a number.</summary>
public sealed record UiComposerPadCommand(string? parameter) : IUiComposerCommand
{
    public enum Placement { Left = 0, Right = 1, Top = 2, Bottom = 3 }
}

/// <summary>Moves, rotates, scales or colours the part, see <see cref="SceneObjectModifierParser"/>.</summary>
public sealed record UiComposerModifierCommand(string? modifiers) : IUiComposerCommand;

/// <param name="locatorId">The mark of the part; empty to find parts by their names.</param>
/// <param name="namePattern">The names of the parts, see <see cref="SceneObjectFinder"/>.</param>
public sealed record UiComposerTargetCommand(string? locatorId, string? namePattern, IUiComposerCommand command);

public static class UiComposerCommandParser
{
    /// <returns>Null for a command that is defined elsewhere.</returns>
    public static IUiComposerCommand? ParseCommand(string? command, string? parameter) => command?.ToLowerInvariant() switch
    {
        "text" => new UiComposerTextCommand(parameter),
        "toggle" => new UiComposerToggleCommand(parameter),
        "modifier" => new UiComposerModifierCommand(parameter),
        "size" => new UiComposerSizeCommand(parameter),
        "pad" => new UiComposerPadCommand(parameter),
        _ => null,
    };
}

public static class UiComposerCommandDebug
{
    /// <summary>Whether each command is logged.</summary>
    public static bool Enabled { get; set; }

    internal static void Tell(string text)
    {
        if (Enabled) ComposerLog.Debug(text);
    }
}

/// <summary>Carries out the commands of one class.</summary>
public interface IUiComposerCommandHandler
{
    /// <summary>Called once for each marked part, before any command.</summary>
    void InitLocator(Transform locator);

    /// <param name="locator">The part; null for a command without a target.</param>
    /// <param name="isReapplied">Whether the template was composed before. Relative changes must not be made again then.</param>
    /// <param name="target">The name of the target for the log.</param>
    void ApplyCommand(IUiComposerCommand command, Transform? locator, IStringReplaceParameters? parameters, bool isReapplied, string target);
}

/// <summary>Passes each command to the handler for its class.</summary>
public sealed class UiComposerCommandHandlerCollection : IUiComposerCommandHandler
{
    private readonly Dictionary<Type, IUiComposerCommandHandler> _handlers = [];

    public void AddCommandHandler<T>(IUiComposerCommandHandler handler) where T : IUiComposerCommand => _handlers[typeof(T)] = handler;

    public void InitLocator(Transform locator)
    {
        foreach (var handler in _handlers.Values) handler.InitLocator(locator);
    }

    public void ApplyCommand(IUiComposerCommand command, Transform? locator, IStringReplaceParameters? parameters, bool isReapplied, string target) =>
        _handlers.GetValueOrDefault(command.GetType())?.ApplyCommand(command, locator, parameters, isReapplied, target);
}

/// <summary>Fills a template by commands that change its marked parts. Each template has its own composer.</summary>
public sealed class UiComposer(IUiComposerCommandHandler commandHandler)
{
    private const string Itself = ".";

    private readonly List<UiComposerLocators> _cursorStack = [];
    private UiComposerLocators _locators = new(null);

    public UiComposerLocators GetLocators() => _locators;
    public UiComposerLocators GetCursor() => _cursorStack.Count > 0 ? _cursorStack[^1] : _locators;
    public void InitLocator(Transform locator) => commandHandler.InitLocator(locator);

    public void InitAndApplyCommands(IEnumerable<UiComposerTargetCommand>? commands, IStringReplaceParameters? parameters, UiComposerLocators locators)
    {
        _locators = locators;
        _cursorStack.Clear();
        _cursorStack.Add(locators);
        Init(locators);
        ApplyCommands(commands ?? [], parameters, isReapplied: false);
    }

    /// <summary>Adds the marked parts of an object that a command has made.</summary>
    public void AddLocators(UiComposerLocators locators)
    {
        Init(locators);
        _locators.AddLocators(locators);
    }

    public void ApplyCommands(IEnumerable<UiComposerTargetCommand> commands, IStringReplaceParameters? parameters, bool isReapplied)
    {
        foreach (var (locatorId, namePattern, command) in commands)
        {
            if (string.IsNullOrEmpty(locatorId))
            {
                if (string.IsNullOrEmpty(namePattern)) commandHandler.ApplyCommand(command, null, parameters, isReapplied, "");
                else if (_locators.root is { } root)
                    foreach (var found in SceneObjectFinder.FindSceneObjects(namePattern, root)) commandHandler.ApplyCommand(command, found.Transform, parameters, isReapplied, $"name: {namePattern}");
            }
            else if (locatorId == Itself) commandHandler.ApplyCommand(command, GetCursor().root, parameters, isReapplied, $"target: {Itself}");
            else if (locatorId[0] == '.' ? GetCursor().TryGetLocators(locatorId[1..], out var places) : _locators.TryGetLocators(locatorId, out places))
            {
                // Goes backwards, as a command may remove parts.
                for (var i = places.Count - 1; i >= 0; i--)
                    if (i < places.Count) commandHandler.ApplyCommand(command, places[i], parameters, isReapplied, $"target: {locatorId}");
            }
        }
    }

    public static UiComposerTargetCommand CreateTextCommand(string targetLocatorId, string? text) => new(targetLocatorId, null, new UiComposerTextCommand(text));
    public static UiComposerTargetCommand CreateToggleCommand(string targetLocatorId, string? value) => new(targetLocatorId, null, new UiComposerToggleCommand(value));
    public static UiComposerTargetCommand CreateSizeCommand(string targetLocatorId, UiComposerSizeCommand.Direction direction, int amount) =>
        new(targetLocatorId, null, new UiComposerSizeCommand((direction == UiComposerSizeCommand.Direction.Width ? "w=" : "h=") + amount.ToString(CultureInfo.InvariantCulture)));

    private void Init(UiComposerLocators locators)
    {
        foreach (var place in locators.locators.Values.SelectMany(places => places).ToArray()) InitLocator(place);
    }
}
