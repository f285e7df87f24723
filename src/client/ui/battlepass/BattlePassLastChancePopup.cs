/*
 * Fills and runs a popup that lists premium rewards, with one button for buying and one for
 * finishing. Build creates the widgets, Show fills them for the given data, and both buttons
 * report through Tell to the callbacks in that data. While the loading state is on, Tell passes
 * nothing on.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<BattlePassLastChancePopup> battlePassLastChancePopup => field ??= Create<BattlePassLastChancePopup>();
}

/// <summary>Shows the rewards that the player will lose who ends the starter pass without having bought the premium lane.</summary>
public sealed class BattlePassLastChancePopup : PanelPopup
{
    public interface IBattlePassLastChancePopupCallbacks
    {
        void HandleOnBuyPremiumClicked();
        void HandleOnFinishBattlePassClicked();
    }

    public sealed record ViewData(IBattlePassLastChancePopupCallbacks Callbacks, List<PossibleReward> PremiumRewards, Cost? Price = null);

    private const float TileSize = 150, MostHeight = 560;

    private ViewData? _viewData;
    private ScrollRect _scroll = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private CostButton _buy = null!;
    private OnlineOfflineButton _online = null!;
    private bool _isLoading;

    protected override string Title => "UI/BattlePass_LastChance_Title";

    public void Show(ViewData viewData)
    {
        _viewData = viewData;
        // The popup is kept and shown again, so the tiles of the previous showing have to go
        // before new ones are added.
        ReturnAllTrackedInstancesToPool();
        foreach (var reward in viewData.PremiumRewards.Sum()) _rewards.Add().Show(reward, default);
        if (viewData.Price is { } price) _buy.Show(price);
        else _buy.Show();
        _online.Show(isOnlineOnly: true);
        // Clears a lock left from an earlier showing; without this Tell would stay silent.
        SetFinishButtonLoadingState(false);
        AnimateShow();
        // Comes after the tiles are added, as the height depends on them, up to MostHeight.
        _scroll.FitHeight(MostHeight);
    }

    /// <summary>Locks the button while the pass is being ended, so that further taps do nothing.</summary>
    public void SetFinishButtonLoadingState(bool loading)
    {
        _isLoading = loading;
        _buy.ShowReady(!loading);
        _online.SetBusy(loading);
    }

    protected override void Build()
    {
        Text("UI/BattlePass_LastChance_Text", "body.center", Body).Wrap = true;
        var grid = Scroll(Body, TileSize, 14);
        _scroll = grid.GetInParents<ScrollRect>(true)!;
        _rewards = new(this, grid, TileSize, TileSize);
        _buy = CostButton.Create("UI/BattlePass_LastChance_Buy", "button.primary", Body, () => Tell(it => it.HandleOnBuyPremiumClicked()));
        _buy.SceneObject.Add<Irrevocable>();
        // The action is empty because the tap is handled by the callback given to Init, which also
        // learns whether the button is ready.
        _online = OnlineOfflineButton.On(Act("UI/BattlePass_LastChance_Finish", "button", Body, () => { }));
        _online.Init(isReady =>
        {
            if (isReady) Tell(it => it.HandleOnFinishBattlePassClicked());
        }, FlyoutManager);
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        _online.Hide();
    }

    private void Tell(Action<IBattlePassLastChancePopupCallbacks> tell)
    {
        // Guards buying as well as finishing, and also covers a tap before the first Show.
        if (!_isLoading && _viewData != null) tell(_viewData.Callbacks);
    }
}
