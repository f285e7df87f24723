/*
 * Lets the player choose a theme and an ornament on two tabs and previews each choice through a
 * callback. Show stores the ids and callbacks, then opens the panel. Load builds the sorted list
 * of one tab and previews its selected asset. A tap goes through HandleSelect to ShowPreview,
 * which changes the selected id and passes both ids to the caller, and Confirm passes the same
 * pair. Tab numbers are the numeric values of PlayerProfileAssetType, so the two have to stay in
 * step.
 */
using Engine;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The choice of the hall's theme and its banners.</summary>
public sealed class PlayerProfilePopup_Edit : AProfileEditPanel
{
    private const float Width = 190, Height = 128;

    /// <summary>
    /// Holds the entries of the loaded tab by asset id. Load empties it before it adds those of the
    /// next.
    /// </summary>
    private readonly Dictionary<string, PlayerProfileAssetWidget> _widgets = [];
    /// <summary>
    /// The ids that Show was given. Taps leave them alone, so the entry in use stays marked while
    /// another is selected.
    /// </summary>
    private string _currentThemeId = "", _currentOrnamentId = "";
    private Action<string, string> _onConfirm = null!, _onSelect = null!;

    /// <summary>
    /// Set by Show and then by ShowPreview, so it already holds the previewed theme before the
    /// player confirms.
    /// </summary>
    public string CurrentSelectedThemeId { get; private set; } = "";
    public string CurrentSelectedOrnamentId { get; private set; } = "";
    public bool IsThemeTabActive => Tabs.CurrentTab == (int)PlayerProfileAssetType.Theme;
    public bool IsOrnamentTabActive => Tabs.CurrentTab == (int)PlayerProfileAssetType.Ornament;

    protected override bool IsChoiceUnlocked(int tab) => IsUnlocked((PlayerProfileAssetType)tab, Selected((PlayerProfileAssetType)tab));

    public static PlayerProfilePopup_Edit Create(EngineObject parent, UserProgression player, IFlyoutManager? flyouts, IWidgetOwner screen)
    {
        var sheet = Stack(parent, 16, "sheet");
        sheet.Padding = new(24, 24, 24, 24);
        var it = sheet.SceneObject.Add<PlayerProfilePopup_Edit>();
        // The titles have to follow the numeric values of PlayerProfileAssetType, because tabs are
        // cast to that type and back. The last argument comes to 128 * 2.6 = 332.8.
        it.Build(player, flyouts, screen, ["UI/PlayerProfilePopup_Themes", "UI/PlayerProfilePopup_Ornaments"], Width, Height * 2.6f);
        return it;
    }

    /// <param name="onConfirm">Called with the chosen theme and banner, like onSelect.</param>
    /// <param name="onSelect">Called to preview the selected ones.</param>
    public void Show(string? themeId, string? ornamentId, Action<string, string> onConfirm, Action onCancel, Action<string, string> onSelect)
    {
        (_currentThemeId, _currentOrnamentId) = (CurrentSelectedThemeId, CurrentSelectedOrnamentId) = (themeId ?? "", ornamentId ?? "");
        (_onConfirm, _onSelect) = (onConfirm, onSelect);
        Open(onCancel);
    }

    protected override void Load(int tab)
    {
        _widgets.Clear();
        var type = (PlayerProfileAssetType)tab;
        var assets = Progression.GetPlayerProfileAssetConfigs().Where(asset => asset.type == type);
        foreach (var asset in type == PlayerProfileAssetType.Theme ? SortThemes(assets) : SortOrnaments(assets)) LoadAsset(asset);
        // Runs once the entries exist, so that the selected one can be marked as seen. Loading a
        // tab therefore calls onSelect even without a tap. When the id has no config, nothing is
        // previewed.
        if (Progression.GetPlayerProfileAssetConfig(type, Selected(type)) is { } selected) ShowPreview(selected);
    }

    protected override void Confirm() => _onConfirm(CurrentSelectedThemeId, CurrentSelectedOrnamentId);
    protected override void MarkAsSeen(int tab) => Progression.TryMarkPlayerProfileAssetsAsSeen((PlayerProfileAssetType)tab);

    /// <summary>
    /// Uses each value of the type as a tab index, so a new value also needs a tab.
    /// </summary>
    protected override void CountNews()
    {
        foreach (var type in Enum.GetValues<PlayerProfileAssetType>()) Tabs.Count((int)type, Player.ImprovementCalculator.GetForPlayerProfileAsset(type).amount);
    }

    /// <summary>
    /// Every type but Theme counts as an ornament, as in ShowPreview.
    /// </summary>
    private string Selected(PlayerProfileAssetType type) => type == PlayerProfileAssetType.Theme ? CurrentSelectedThemeId : CurrentSelectedOrnamentId;
    private bool IsUnlocked(PlayerProfileAssetType type, string id) => Progression.IsPlayerProfileAssetUnlocked(type, id);

    /// <summary>Sorts the themes: those that the player has come first, then those of campaigns, factions and dates.</summary>
    private IEnumerable<PlayerProfileAssetConfigDto> SortThemes(IEnumerable<PlayerProfileAssetConfigDto> themes) => themes
        .OrderByDescending(theme => IsUnlocked(theme.type, theme.id))
        .ThenBy(theme => string.IsNullOrEmpty(theme.extraData?.campaignId)).ThenBy(theme => theme.extraData?.campaignType ?? default)
        .ThenBy(theme => theme.extraData?.campaignId, StringComparer.Ordinal)
        .ThenBy(theme => theme.extraData?.factionId is { Length: > 0 } faction ? Player.UnitProgression.GetConfigOrderOfFaction(faction) : int.MaxValue)
        .ThenBy(theme => theme.sourceStartDate == null).ThenBy(theme => theme.sourceStartDate, StringComparer.Ordinal)
        .ThenBy(theme => theme.id, StringComparer.Ordinal);

    /// <summary>
    /// Puts unlocked ornaments first, then sorts by the place of the unit's faction. Without a unit
    /// or a faction the place is 0, so places 2, none and 1 become none, 1, 2. Themes without a
    /// faction get int.MaxValue instead and come after those that have one. Ties keep the order of
    /// the configs.
    /// </summary>
    private IEnumerable<PlayerProfileAssetConfigDto> SortOrnaments(IEnumerable<PlayerProfileAssetConfigDto> ornaments) => ornaments
        .OrderByDescending(ornament => IsUnlocked(ornament.type, ornament.id))
        .ThenBy(ornament => ornament.extraData?.unitId is { Length: > 0 } unit && Player.UnitProgression.GetPropertiesForUnit(unit)?.FactionId is { } faction
            ? Player.UnitProgression.GetConfigOrderOfFaction(faction) : 0);

    /// <summary>
    /// The entry is marked as selected and as current by separate ids, which differ after a tap.
    /// The cheat callback is null unless cheat mode is on.
    /// </summary>
    private void LoadAsset(PlayerProfileAssetConfigDto asset)
    {
        var widget = _widgets[asset.id] = new WidgetList<PlayerProfileAssetWidget>(this, List, Width, Height).Add();
        widget.Show(
            asset, asset.id == Selected(asset.type), asset.id == (asset.type == PlayerProfileAssetType.Theme ? _currentThemeId : _currentOrnamentId), !IsUnlocked(asset.type, asset.id),
            Player.ImprovementCalculator.GetForPlayerProfileAsset(asset.type, asset.id).amount > 0, HandleSelect, Player.FeatureUnlocker.IsCheatModeEnabled() ? CheatUnlockAsset : null);
    }

    /// <summary>
    /// Being unlocked decides both the place in the list and the lock on the entry, so the list is
    /// loaded again.
    /// </summary>
    private void CheatUnlockAsset(PlayerProfileAssetConfigDto asset)
    {
        Progression.CHEAT_UnlockProfileAsset(asset.type, asset.id);
        Reload();
    }

    /// <summary>
    /// An asset without a look in ProfileLooks only shows a message at its entry, and the selection
    /// and the preview stay as they are.
    /// </summary>
    private void HandleSelect(PlayerProfileAssetConfigDto asset)
    {
        if (!ProfileLooks.Has(asset))
        {
            Flyouts?.ShowGenericMessage("UI/LootLocation_RequisitionNotDroppedFlyout", _widgets[asset.id].SceneObject);
            return;
        }
        // Selected still returns the old id here, because ShowPreview changes it below. Moving
        // this after that call would unmark the new entry.
        if (_widgets.GetValueOrDefault(Selected(asset.type)) is { } old) old.SetSelected(false);
        _widgets[asset.id].SetSelected(true);
        ShowPreview(asset);
        LeadOn();
    }

    /// <summary>
    /// Called by taps and by Load. The id is stored before the callback, so that onSelect gets the
    /// new pair: with theme "a" selected, a tap on ornament "b" sends ("a", "b").
    /// </summary>
    private void ShowPreview(PlayerProfileAssetConfigDto asset)
    {
        if (asset.type == PlayerProfileAssetType.Theme) CurrentSelectedThemeId = asset.id;
        else CurrentSelectedOrnamentId = asset.id;
        _onSelect(CurrentSelectedThemeId, CurrentSelectedOrnamentId);
        Progression.TryMarkPlayerProfileAssetAsSeen(asset.type, asset.id);
        if (_widgets.GetValueOrDefault(asset.id) is { } seen) seen.MarkAsSeen();
        // Follows the marking above, so that the tab counts leave out what was just seen.
        CountNews();
        // Read once, so that the state passed to Describe and the one in the description agree.
        var isUnlocked = IsUnlocked(asset.type, asset.id);
        Describe(
            isUnlocked, title => KalnLocalization.Ui.PlayerProfileAssetTitle(title, asset),
            asset.id == PlayerProfile.DEFAULT_ORNAMENT ? null : text => KalnLocalization.Ui.PlayerProfileAssetDescription(text, asset, isUnlocked));
    }
}
