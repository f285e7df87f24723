/*
 * Builds a composer that fills the marked parts of a template by commands. Each call of Compose
 * makes a new set of handlers, collects the marked parts under the root and runs the commands
 * before it returns. The handlers that compose text share one function, which remembers the live
 * event that was present when Compose was called. The static Create methods make single commands
 * for the game's own handler, so that code can mix them with commands from the configuration.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Fills templates by the commands of the configuration, with all widgets and pictures of the game.</summary>
public sealed class BremUiComposer(KalnWidgets widgets, ILootProgression lootProgression)
{
    /// <summary>
    /// Serves both as the test for a text that is already XML and as the opening of the XML built
    /// around a plain text.
    /// </summary>
    private const string Xml = "<xml>";

    /// <param name="root">The template with its marked parts.</param>
    /// <returns>The composer, which can find the marked parts, also those that are added later.</returns>
    public UiComposer Compose(Engine.Transform root, IEnumerable<ViewCommandsConfig> panelVisualConfigs, IStringReplaceParameters? parameters, IWidgetOwner owner, Action<string>? callbackHandler = null) =>
        Compose(root, panelVisualConfigs.SelectMany(config => config.uiComposerCommands), parameters, owner, callbackHandler);

    /// <inheritdoc cref="Compose(Engine.Transform, IEnumerable{ViewCommandsConfig}, IStringReplaceParameters, IWidgetOwner, Action{string})"/>
    public UiComposer Compose(Engine.Transform root, IEnumerable<UiComposerTargetCommand> commands, IStringReplaceParameters? parameters, IWidgetOwner owner, Action<string>? callbackHandler = null)
    {
        // Taken once, before any command runs, so that the handlers below agree on the live event.
        var compose = GetComposeText();
        KalnUiComposerCommandHandler game = new(widgets, lootProgression, compose, owner, callbackHandler);
        // Handlers are registered by the type of their command, so a new command type needs its
        // own entry here.
        UiComposerCommandHandlerCollection handlers = new();
        handlers.AddCommandHandler<UiComposerToggleCommand>(new UiComposerToggleCommandHandler(compose));
        handlers.AddCommandHandler<UiComposerTextCommand>(new UiComposerTextCommandHandler(compose));
        handlers.AddCommandHandler<UiComposerModifierCommand>(new UiComposerModifierCommandHandler(new KalnSceneObjectModifierParser()));
        handlers.AddCommandHandler<UiComposerSizeCommand>(new UiComposerSizeCommandHandler(compose));
        handlers.AddCommandHandler<UiComposerPadCommand>(new UiComposerPadCommandHandler(compose));
        handlers.AddCommandHandler<KalnUiComposerCommand>(game);
        UiComposer composer = new(handlers);
        // The composer needs the handlers and the game's handler needs the composer, so this link
        // is closed afterwards. It must be set before the commands run, as clearing a place and
        // adding a promotional asset both use it.
        game.Composer = composer;
        composer.InitAndApplyCommands(commands, parameters, UiComposerLocatorsCollector.Collect(root));
        return composer;
    }

    /// <summary>A function that composes texts. It keeps the present live event, as the texts are composed again when the language changes.</summary>
    public static ComposeText GetComposeText()
    {
        // Read now and not inside the returned function, which may run when another live event or
        // none is present.
        var liveEventId = StringReplaceParametersGlobals.GetParameter(StringReplaceParametersGlobals.LiveEventId);
        // Without a live event there is nothing to restore, so the localization function is
        // returned as it is.
        if (liveEventId == null) return KalnLocalization.GetCompositeText;
        return (text, parameters) =>
        {
            // Push and pop must stay paired. The finally block removes the parameter even when
            // composing throws, so it cannot leak into other texts.
            StringReplaceParametersGlobals.PushParameter(StringReplaceParametersGlobals.LiveEventId, liveEventId);
            try { return KalnLocalization.GetCompositeText(text, parameters); }
            finally { StringReplaceParametersGlobals.PopParameter(StringReplaceParametersGlobals.LiveEventId); }
        };
    }

    public static UiComposerTargetCommand CreateInstantiateTemplateCommand(string target, string? promotionalAssetId) => Create(target, KalnUiComposerCommand.CommandType.InstantiatePromotionalAsset, promotionalAssetId);
    /// <summary>
    /// The parameter must equal the handler's own constant. It empties the place at once, whereas
    /// any other text leaves the old children until the end of the frame, beside whatever the next
    /// command adds.
    /// </summary>
    public static UiComposerTargetCommand CreateClearAndUnparentLocatorCommand(string target) => Create(target, KalnUiComposerCommand.CommandType.ClearLocator, "unparent");
    public static UiComposerTargetCommand CreateSetResourceTypeSpriteCommand(string target, string? parameter) => Create(target, KalnUiComposerCommand.CommandType.SetResourceTypeSprite, parameter);
    public static UiComposerTargetCommand CreateOfferVideoCommand(string target, string? parameter) => Create(target, KalnUiComposerCommand.CommandType.InstantiateOfferVideo, parameter);
    public static UiComposerTargetCommand CreateSetSpriteCommand(string target, string? parameter) => Create(target, KalnUiComposerCommand.CommandType.SetSprite, parameter);

    /// <param name="text">The text. XML in it is used as it is.</param>
    public static UiComposerTargetCommand CreateTooltipXmlCommand(string target, string? header, string? text) => Create(
        target, KalnUiComposerCommand.CommandType.InstantiateToolTip,
        text?.StartsWith(Xml, StringComparison.Ordinal) == true ? text
            : string.IsNullOrEmpty(header) ? $"{Xml}<text>{text}</text></xml>" : $"{Xml}<title>{header}</title><separator/><text>{text}</text></xml>");

    /// <summary>
    /// The parameter is stored as given; its placeholders are filled in when the handler runs the
    /// command.
    /// </summary>
    private static UiComposerTargetCommand Create(string target, KalnUiComposerCommand.CommandType type, string? parameter) => new(target, null, new KalnUiComposerCommand(type, parameter));
}
