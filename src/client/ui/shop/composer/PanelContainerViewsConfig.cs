/*
 * Keeps the graph of shop parts: which part stands in which other, with what priority and lock,
 * and how it looks. UpdateProductVisualConfigs rebuilds the whole table from the shop
 * configuration and must run before the queries can find anything. It uses Read for the first
 * entry of a part and adds a placement for each entry. The queries then look a part up by name or
 * walk the placements, upwards in IsPlacedUnder and downwards in
 * GetDisplayLocationsUsedByDisplayLocation.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The place in which a part of the shop stands, and its priority there. The lowest number comes first.</summary>
public readonly record struct Placement(string displayLocation, int priority);

/// <summary>The look of a part of the shop.</summary>
public sealed class PanelContainerViewConfig
{
    public readonly StringReplaceParameters parameters = new();
    /// <summary>
    /// The generated commands come first, then the ones named after the part, if there are any;
    /// viewCommandsConfig holds that second set alone.
    /// </summary>
    public readonly List<ViewCommandsConfig> viewCommandsConfigs = [];

    /// <summary>Commands that the configuration adds to the usual ones.</summary>
    public ViewCommandsConfig? viewCommandsConfig;
    /// <summary>
    /// Runs parallel to viewLockConfigIds: the lock at an index belongs to the placement at the
    /// same index. Both lists must grow together, or a placement is paired with the wrong lock.
    /// </summary>
    public readonly List<Placement> placements = [];

    /// <summary>The lock of each placement; empty for none.</summary>
    public readonly List<string> viewLockConfigIds = [];
    public string timerText = "";
    public int padLeft, padRight, padTop, padBottom, spacing;
    public bool includeInWhereToFind;

    /// <summary>The part is only shown while it stands in this other place; empty for no such condition.</summary>
    public string includeIfInsideLocation = "";

    /// <summary>Whether the part is filled only by its commands.</summary>
    public bool onlyCustomInstantiation;
    public string offerSeenLocationId = "";
    public bool showKoreanRefundText, showDoubleAmountBanner;
    public string shopProductWidgetAssetId = "";

    /// <summary>Whether products without a look of their own stand three in a row.</summary>
    public bool forcedNarrowLegacyLayout;
    public WhereToFindLocationConfigDto? whereToFindLocationConfig;
}

/// <summary>The parts of the shop, which can contain others.</summary>
public sealed class PanelContainerViewsConfig : IPanelContainerViewsConfig
{
    /// <summary>The web shop's own place. A part may have a second description for it.</summary>
    private const string WebShop = "shop_web";

    /// <summary>
    /// Keyed by the part's name and kept in the order of the configuration, which is also the order
    /// in which contained parts are visited.
    /// </summary>
    private readonly OrderedDictionary<string, PanelContainerViewConfig> _panels = [];

    public void UpdateProductVisualConfigs(ShopConfigDto shop, ViewsConfig viewsConfig, IKalnLogger logger)
    {
        // Without this, a reload would treat known parts as already described: they would keep
        // their old look and gain their placements a second time.
        _panels.Clear();
        foreach (var section in shop.shopSectionConfigs ?? [])
        {
            if (section.DisplayLocation is not { } displayLocation) continue;
            // The first entry of a part contains its description; further ones only add placements.
            if (!_panels.TryGetValue(displayLocation, out var panel)) _panels[displayLocation] = panel = Read(section, viewsConfig.GetViewCommandsConfig(displayLocation), shop.whereToFindLocationConfigs);
            else if (section.Placement != WebShop && !IsShopSectionConfigNull(section))
                logger.LogError("Secondary placements of a display location can not contain any config. DisplayLocation = {0}", displayLocation);
            // Runs for first and further entries alike, even after the error above. Two entries
            // for one part, placed in "a" with priority 5 and in "b" with 2, give one panel with
            // the placements (a, 5) and (b, 2).
            panel.placements.Add(new(section.Placement ?? "", section.Priority ?? 0));
            panel.viewLockConfigIds.Add(section.ViewLockConfigId ?? "");
        }
    }

    /// <summary>Whether the entry contains only a placement.</summary>
    public static bool IsShopSectionConfigNull(ShopSectionConfigDto it) =>
        string.IsNullOrEmpty(string.Concat(
            it.OfferSeenLocationId, it.Header, it.HeaderIcon, it.BackgroundAssetId, it.HeaderAssetId, it.ShopProductWidgetAssetId, it.ToolTipHeader, it.ToolTipText, it.TimerText)
            + it.IncludeInWhereToFindIf + it.ShowRefund + it.ShowDoubleAmountBanner + it.OnlyCustomInstantiation + it.WhereToFindLocationConfigId)
        && (it.PadLeft ?? 0) == 0 && (it.PadRight ?? 0) == 0 && (it.PadTop ?? 0) == 0 && (it.PadBottom ?? 0) == 0 && (it.Spacing ?? 0) == 0;

    public PanelContainerViewConfig? GetPanelContainerViewConfigWithDisplayLocation(string displayLocation) => _panels.GetValueOrDefault(displayLocation);

    /// <summary>The names of a part and of all parts that it contains.</summary>
    public List<string> GetDisplayLocationsUsedByDisplayLocation(string displayLocation)
    {
        // The place itself comes first, even when no part has that name, and its parts follow
        // depth first. With b placed in a and c placed in b, asking for a gives a, b, c.
        List<string> visited = [];
        Visit(displayLocation);
        return visited;

        void Visit(string place)
        {
            // Stops the recursion when parts contain each other, and keeps a part with several
            // placements from being listed twice.
            if (visited.Contains(place)) return;
            visited.Add(place);
            foreach (var (inside, panel) in _panels)
                if (panel.placements.Exists(placement => placement.displayLocation == place)) Visit(inside);
        }
    }

    public string GetOfferSeenLocationFromDisplayLocation(string? displayLocation) => _panels.GetValueOrDefault(displayLocation ?? "")?.offerSeenLocationId ?? "";
    public WhereToFindLocationConfigDto? GetWhereToFindLocationConfigForDisplayLocation(string displayLocation) => _panels.GetValueOrDefault(displayLocation)?.whereToFindLocationConfig;

    public bool IsDisplayLocationIncludedInWhereToFind(string displayLocation) => _panels.GetValueOrDefault(displayLocation) is { includeInWhereToFind: true } panel
        && (panel.includeIfInsideLocation == "" || IsPlacedUnder(displayLocation, panel.includeIfInsideLocation));

    /// <summary>
    /// Tells whether the part stands in the parent directly or through other parts. The parent
    /// needs no entry of its own, because it is compared with the names in the placements. A part
    /// is not under itself unless the placements form a circle.
    /// </summary>
    public bool IsPlacedUnder(string displayLocation, string parent)
    {
        HashSet<string> visited = [];
        return IsUnder(displayLocation);

        // Adding fails for a place that was visited before, which ends circles. Such a place can
        // count as a miss, because a hit would already have ended the search.
        bool IsUnder(string place) => visited.Add(place) && _panels.TryGetValue(place, out var panel)
            && panel.placements.Exists(placement => placement.displayLocation == parent || IsUnder(placement.displayLocation));
    }

    /// <returns>False when the part does not stand there.</returns>
    public bool GetPanelContainerViewConfigForDisplayLocation(
        string displayLocation, string inDisplayLocation, out PanelContainerViewConfig? panel, out Placement? placement, out string? viewLockId)
    {
        (panel, placement, viewLockId) = (_panels.GetValueOrDefault(displayLocation), null, null);
        // An unknown part gives null here and a missing placement gives -1, and neither matches
        // the pattern. In the second case the panel is still handed out, though the result is
        // false. If a part is listed twice for the same place, the first entry counts.
        if (panel?.placements.FindIndex(it => it.displayLocation == inDisplayLocation) is not (>= 0 and var index)) return false;
        (placement, viewLockId) = (panel.placements[index], panel.viewLockConfigIds[index]);
        return true;
    }

    /// <returns>The priority of a part in another one; 0 when it does not stand there.</returns>
    public int GetSortPriorityForDisplayLocationInDisplayLocation(string displayLocation, string inDisplayLocation) =>
        GetPanelContainerViewConfigForDisplayLocation(displayLocation, inDisplayLocation, out _, out var placement, out _) ? placement!.Value.priority : 0;

    /// <summary>
    /// Null means that the part does not stand there, an empty text that it stands there without a
    /// lock.
    /// </summary>
    public string? GetPanelContainerViewLockId(string displayLocation, string inDisplayLocation) =>
        GetPanelContainerViewConfigForDisplayLocation(displayLocation, inDisplayLocation, out _, out _, out var viewLockId) ? viewLockId : null;

    /// <summary>
    /// Turns the first entry of a part into its look. A missing ShowRefund counts as true, while
    /// the double amount banner needs an explicit true. IncludeInWhereToFindIf holds a boolean or
    /// the name of a place: missing or "false" excludes the part, "true" includes it without a
    /// condition, and "shop_main", say, includes it while it is placed under shop_main.
    /// </summary>
    private static PanelContainerViewConfig Read(ShopSectionConfigDto section, ViewCommandsConfig? namedCommands, IReadOnlyDictionary<string, WhereToFindLocationConfigDto>? whereToFind)
    {
        PanelContainerViewConfig panel = new()
        {
            timerText = section.TimerText ?? "", viewCommandsConfig = namedCommands,
            padLeft = section.PadLeft ?? 0, padRight = section.PadRight ?? 0, padTop = section.PadTop ?? 0, padBottom = section.PadBottom ?? 0, spacing = section.Spacing ?? 0,
            includeInWhereToFind = !Is(section.IncludeInWhereToFindIf ?? "false", "false"),
            includeIfInsideLocation = section.IncludeInWhereToFindIf is { } condition && !bool.TryParse(condition, out _) ? condition : "",
            showKoreanRefundText = Is(section.ShowRefund ?? "true", "true"), showDoubleAmountBanner = Is(section.ShowDoubleAmountBanner, "true"),
            onlyCustomInstantiation = Is(section.OnlyCustomInstantiation, "true"), shopProductWidgetAssetId = section.ShopProductWidgetAssetId ?? "",
            forcedNarrowLegacyLayout = section.ForcedNarrowLegacyLayout == true, offerSeenLocationId = section.OfferSeenLocationId ?? "",
        };
        // The lookup writes straight into the panel's field. An unknown id is logged and leaves
        // the field null, but the part is kept.
        if (!string.IsNullOrEmpty(section.WhereToFindLocationConfigId) && whereToFind?.TryGetValue(section.WhereToFindLocationConfigId, out panel.whereToFindLocationConfig) != true)
            ComposerLog.Error($"Invalid WhereToFindLocationConfigId {section.WhereToFindLocationConfigId} for Shop Section Config placed in {section.Placement}.");
        ProductViewParser.ParseParameters(section.Parameters, panel.parameters);
        // Comes after ParseParameters so that the header replaces a parameter of the same name.
        panel.parameters.AddOrReplaceParameter("layout_header_text", section.Header);
        ViewCommandsConfig generated = new();
        generated.uiComposerCommands.AddRange(GetCommands(section));
        panel.viewCommandsConfigs.Add(generated);
        if (namedCommands != null) panel.viewCommandsConfigs.Add(namedCommands);
        return panel;

        static bool Is(string? text, string value) => string.Equals(text, value, StringComparison.OrdinalIgnoreCase);
    }

    private static IEnumerable<UiComposerTargetCommand> GetCommands(ShopSectionConfigDto section)
    {
        // Both locators are cleared whether or not an asset follows, so a section without one does
        // not keep earlier content. The clearing has to come before the template, or it would
        // remove what was just added.
        yield return BremUiComposer.CreateClearAndUnparentLocatorCommand("layout_promotional_asset_root");
        if (!string.IsNullOrEmpty(section.BackgroundAssetId)) yield return BremUiComposer.CreateInstantiateTemplateCommand("layout_promotional_asset_root", section.BackgroundAssetId);
        yield return BremUiComposer.CreateClearAndUnparentLocatorCommand("layout_header_group");
        if (!string.IsNullOrEmpty(section.HeaderAssetId)) yield return BremUiComposer.CreateInstantiateTemplateCommand("layout_header_group", section.HeaderAssetId);
        yield return UiComposer.CreateTextCommand("layout_header_text", section.Header);
        yield return BremUiComposer.CreateSetSpriteCommand("layout_header_icon", section.HeaderIcon);
        if (!string.IsNullOrEmpty(section.ToolTipText)) yield return BremUiComposer.CreateTooltipXmlCommand("layout_tooltip_locator", section.ToolTipHeader, section.ToolTipText);
        yield return UiComposer.CreateToggleCommand("layout_doublevalue_group", "{has_doublevalue}");
    }
}
