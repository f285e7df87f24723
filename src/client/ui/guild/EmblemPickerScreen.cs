/*
 * Shows a grid of emblems and hands the confirmed id to the caller's callback. Each Show returns
 * the old widgets to the pool and builds the grid anew, with _emblemWidgets mapping ids to the
 * widgets on display. Taps move only the selection; the mark of the current emblem moves on
 * confirming, just before the callback runs and the popup closes.
 */
using Engine;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Init is part of the creation because Show reads the guild progression at once.
    /// </summary>
    public IMenu<EmblemPickerScreen> emblemPicker => field ??= Create<EmblemPickerScreen>(it => it.Init(Player.guildProgression));
}

public sealed partial class ViewCommandExecutor
{
    public void ShowEmblemPickerScreen(string emblemId, Action<string> OnEmblemChanged) => menus.emblemPicker.Get()!.Show(emblemId, OnEmblemChanged);
}

/// <summary>Lets the player choose the guild's emblem. The last tapped one is taken when the player confirms.</summary>
public sealed class EmblemPickerScreen : PanelPopup
{
    private const float Size = 120, MostHeight = 1000, WideHeight = 620;

    private readonly Dictionary<string, GuildEmblemWidget> _emblemWidgets = [];
    private IGuildProgression _guildProgression = null!;
    private WidgetList<GuildEmblemWidget> _emblems = null!;
    private ScrollRect _scroll = null!;
    private Action<string>? _onEmblemChanged;
    private string _currentSelectedEmblemId = "";

    protected override string Title => "UI/EmblemPicker_Title";

    public void Init(IGuildProgression guildProgression) => _guildProgression = guildProgression;

    public void Show(string emblemId, Action<string>? onEmblemChanged)
    {
        // Must come before the loop, or the emblems of the last opening would stay in the grid
        // beside the new ones.
        ReturnAllTrackedInstancesToPool();
        (_onEmblemChanged, _currentSelectedEmblemId) = (onEmblemChanged, emblemId);
        foreach (var emblem in _guildProgression.GetAllEmblems())
        {
            var widget = _emblemWidgets[emblem.emblemId] = _emblems.Add();
            // Locked emblems get the same handler, which turns their taps away.
            widget.Show(emblem.emblemId, emblem.emblemId == emblemId, !_guildProgression.IsEmblemUnlocked(emblem.emblemId), HandleSelectEmblem, isTappable: true);
            widget.ChangeCurrent(emblem.emblemId == emblemId);
        }
        AnimateShow();
        Fit();
    }

    public void Close() => AnimateHide();

    protected override void Fit() => _scroll.FitHeight(PageLayout.IsWide ? WideHeight : MostHeight);

    protected override void Build()
    {
        var grid = Scroll(Body, Size, 16);
        _scroll = grid.GetInParents<ScrollRect>(true)!;
        grid.Padding = new(10, 10, 10, 10);
        _emblems = new(this, grid, Size, Size);
        Act(KalnLocalization.Ui.Button_OK, "button.primary", Body, HandleConfirmChangeEmblem).Main();
    }

    protected override void ReturnAllTrackedInstancesToPool()
    {
        base.ReturnAllTrackedInstancesToPool();
        // Widgets back in the pool may be reused elsewhere, so the map must not keep them.
        _emblemWidgets.Clear();
    }

    private void HandleSelectEmblem(string emblemId)
    {
        if (!_guildProgression.IsEmblemUnlocked(emblemId)) return;
        // The id passed to Show may belong to no listed emblem, in which case there is no widget
        // to deselect. The tapped id below comes from a widget in the map, so it is looked up
        // directly.
        _emblemWidgets.GetValueOrDefault(_currentSelectedEmblemId)?.ChangeSelection(false);
        _currentSelectedEmblemId = emblemId;
        _emblemWidgets[emblemId].ChangeSelection(true);
    }

    private void HandleConfirmChangeEmblem()
    {
        foreach (var (id, emblem) in _emblemWidgets) emblem.ChangeCurrent(id == _currentSelectedEmblemId);
        _onEmblemChanged?.Invoke(_currentSelectedEmblemId);
        Close();
    }
}
