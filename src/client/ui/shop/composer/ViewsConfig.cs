/*
 * Turns the view part of the shop configuration into commands that the composers can run.
 * UpdateConfig is the way in: it refills the command groups by id, then lets the product views and
 * the panel container views read the same configuration. Both receive this object, so they can
 * look up the groups by id. ProductViewParser keeps no state: it turns a single command, a group
 * or a whole look into its runtime form, and logs an unknown command or parent look before going
 * on.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A group of commands, such as a look that several offers share.</summary>
public sealed class ViewCommandsConfig
{
    public readonly List<UiComposerTargetCommand> uiComposerCommands = [];
}

/// <summary>The shop's look in the configuration. It is built again for each new configuration.</summary>
public sealed class ViewsConfig : IViewsConfig
{
    private readonly Dictionary<string, ViewCommandsConfig> _viewCommandsConfigs = [];

    public PanelContainerViewsConfig PanelContainerViewsConfig { get; } = new();
    public ProductViewsConfig ProductViewsConfig { get; }

    public ViewsConfig(IFeatureUnlocker featureUnlocker) => ProductViewsConfig = new(featureUnlocker, PanelContainerViewsConfig);

    public void UpdateConfig(ShopConfigDto shopConfigDto, ViewConfigsDto? viewConfigsDto, IKalnLogger logger)
    {
        // The old groups go first, so that an id which the new configuration lacks is no longer
        // found. The groups have to be filled before the two updates below, which get this object
        // and could otherwise look up nothing. Without view configs the dictionary stays empty.
        _viewCommandsConfigs.Clear();
        foreach (var (id, commands) in viewConfigsDto?.viewCommandsConfigs ?? []) _viewCommandsConfigs[id] = ProductViewParser.GetViewCommandsConfig(commands);
        ProductViewsConfig.UpdateConfig(shopConfigDto, viewConfigsDto, this);
        PanelContainerViewsConfig.UpdateProductVisualConfigs(shopConfigDto, this, logger);
    }

    /// <summary>
    /// Null, an empty id and an unknown id all give null, which GetViewCommandsConfigs then drops
    /// with OfType.
    /// </summary>
    public ViewCommandsConfig? GetViewCommandsConfig(string? id) => string.IsNullOrEmpty(id) ? null : _viewCommandsConfigs.GetValueOrDefault(id);

    /// <summary>The commands in the order of the ids. Unknown ids are left out.</summary>
    public List<ViewCommandsConfig> GetViewCommandsConfigs(IEnumerable<string> ids) => [.. ids.Select(GetViewCommandsConfig).OfType<ViewCommandsConfig>()];

    public IPanelContainerViewsConfig GetPanelContainerViewsConfig() => PanelContainerViewsConfig;
    public IProductViewsConfig GetProductViewsConfig() => ProductViewsConfig;
}

/// <summary>Reads the looks and commands of the configuration.</summary>
public static class ProductViewParser
{
    public static ViewCommandsConfig GetViewCommandsConfig(IEnumerable<ViewCommandConfigDto>? commands)
    {
        ViewCommandsConfig config = new();
        foreach (var command in commands ?? [])
            if (GetProductVisualizationSlot(command) is { } slot) config.uiComposerCommands.Add(slot);
        return config;
    }

    /// <summary>
    /// A command that can't be parsed is logged and gives null. The caller leaves it out, so one
    /// bad entry doesn't cost the rest of its group.
    /// </summary>
    public static UiComposerTargetCommand? GetProductVisualizationSlot(ViewCommandConfigDto config)
    {
        if (GetProductVisualizationSlotCommand(config.Command, config.Parameter) is { } command) return new(config.TargetSlotId, config.Targets, command);
        ComposerLog.Error($"Invalid slot type: {config.Command}");
        return null;
    }

    public static IUiComposerCommand? GetProductVisualizationSlotCommand(string? command, string? parameter)
    {
        // The general parser goes first: a name that it knows never reaches the commands of
        // KalnUiComposerCommand, whose names are matched below without regard to case.
        if (UiComposerCommandParser.ParseCommand(command, parameter) is { } known) return known;
        // The name has to begin with a letter, as Enum.TryParse would also accept a number.
        return command is { Length: > 0 } && char.IsLetter(command[0]) && Enum.TryParse<KalnUiComposerCommand.CommandType>(command, ignoreCase: true, out var type)
            ? new KalnUiComposerCommand(type, parameter) : null;
    }

    /// <param name="inheritable">The looks that were read before, from which this one can inherit.</param>
    public static ProductViewConfig GetProductViewConfig(ProductViewConfigDto config, IReadOnlyDictionary<string, ProductViewConfig> inheritable)
    {
        ProductViewConfig view = new();
        if (!string.IsNullOrEmpty(config.Inherit))
        {
            // With an unknown id the look isn't dropped: it goes on from the new, empty
            // ProductViewConfig.
            if (inheritable.TryGetValue(config.Inherit, out var from)) view = from.Copy();
            else ComposerLog.Error($"Can't inherit ProductViewConfig {config.Inherit}, no such id.");
        }
        if (!string.IsNullOrEmpty(config.ProductViewLayoutConfigId)) view.productViewLayoutConfigId = config.ProductViewLayoutConfigId;
        view.priority = config.Priority ?? view.priority;
        // The lock is never inherited.
        view.viewLockConfigId = config.ViewLockConfigId ?? "";
        // The sizes and both flags are only read together with a template id. A look that inherits
        // and names no template keeps the inherited ones, even if its own entry has a width. With
        // a template all of them are replaced, and a flag that is not set becomes false.
        if (config.ProductViewTemplateConfig is { ProductViewLayoutTemplateId: { Length: > 0 } template } size)
        {
            (view.productViewLayoutTemplateConfigId, view.width, view.height, view.numPerRow, view.spacing) = (template, size.Width, size.Height, size.NumPerRow, size.Spacing);
            (view.excludeFromFind, view.dontShowGroupedIntersticial) = (config.ExcludeFromFind == true, config.DontShowGroupedIntersticial == true);
        }
        // These come after the inheritance, so a parameter replaces one of the same name that the
        // view already has.
        ParseParameters(config.Parameters, view.parameters);
        // Built last, as the commands take the final template, width and height. Their order
        // counts: "layout_root" is emptied before the template is put into it, or the new content
        // would be cleared again.
        view.viewCommands = new()
        {
            uiComposerCommands =
            {
                BremUiComposer.CreateClearAndUnparentLocatorCommand("layout_root"),
                BremUiComposer.CreateClearAndUnparentLocatorCommand("layout_top_banner_group"),
                BremUiComposer.CreateInstantiateTemplateCommand("layout_root", view.productViewLayoutTemplateConfigId),
                UiComposer.CreateSizeCommand("layout_resize_width", UiComposerSizeCommand.Direction.Width, view.width),
                UiComposer.CreateSizeCommand("offer_root", UiComposerSizeCommand.Direction.Height, view.height),
            },
        };
        return view;
    }

    /// <summary>Reads parameters of the form "name=value". The value can contain further equals signs.</summary>
    public static void ParseParameters(IEnumerable<string>? texts, StringReplaceParameters parameters)
    {
        // Only the first equals sign splits: "a=b=c" gives the name "a" and the value "b=c". A
        // text without one is skipped.
        foreach (var text in texts ?? [])
            if (text.IndexOf('=') is >= 0 and var sign) parameters.AddOrReplaceParameter(text[..sign], text[(sign + 1)..]);
    }
}
