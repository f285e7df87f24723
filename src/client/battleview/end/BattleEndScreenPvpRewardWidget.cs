using System.Diagnostics.CodeAnalysis;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the opponent of a match and the change of the player's place in the ranking. The new place comes from the server while the screen is open.</summary>
public sealed class BattleEndScreenPvpRewardWidget : Behaviour
{
    private const float Height = 236, AloneHeight = 162;

    internal TextLabel PlayerNameText = null!;
    internal PlayerAvatarWidget AvatarTemplate = null!;
    internal RectTransform AvatarContainer = null!, RewardWidgetContainer = null!;
    internal Localize RatingChangeText = null!, NewPositionText = null!, PositionChangeText = null!, PositionTitleText = null!;
    internal CanvasGroup PositionChangeCanvasGroup = null!, PvpPositionGroup = null!, LeagueEmblemCanvasGroup = null!;
    internal LoadingViewManager LoadingViewManager = null!;
    internal SceneObject SeasonStillRunningContainer = null!, SeasonNotRunningContainer = null!, EventContainer = null!;
    internal Image LeagueEmblem = null!;
    internal RewardWidget RewardWidgetTemplate = null!;

    private IWidgetPool _widgetPool = null!;
    private TextLabel _leagueName = null!;
    private GuiId _guiId;
    private CancellationTokenSource _cancelAsyncTaksOnHide = new();

    public void Init(GuiId guiId, IWidgetPool? widgetPool)
    {
        (_guiId, _widgetPool) = (guiId, widgetPool!);
        LoadingViewManager.Init(guiId, widgetPool, null);
    }

    public void Show(BattleEndScreen.PvpBattleEndResult result)
    {
        ShowOpponent(result.Avatar, result.PlayerName, isAlone: false);
        SeasonStillRunningContainer.SetActive(result.IsSeasonStillRunning);
        SeasonNotRunningContainer.SetActive(!result.IsSeasonStillRunning);
        SceneObject.SetActive(true);
        if (!result.IsSeasonStillRunning) return;
        LoadingViewManager.SetLoadingState(true, showText: false);
        foreach (var group in (CanvasGroup[])[PvpPositionGroup, PositionChangeCanvasGroup, LeagueEmblemCanvasGroup]) group.Alpha = 0;
        KalnLocalization.Ui.BattleEndScreen_Pvp_RatingChange(RatingChangeText, result.RatingChange);
        LeagueEmblem.Sprite = LeagueLook.EmblemOf(result.LeagueVisualId ?? "");
        _leagueName.Say(KalnLocalization.PvP.LeagueName, result.LeagueVisualId ?? "");
        var reward = result.LootResult?.Rewards is [var first, ..] ? first : (LootReward?)null;
        EventContainer.SetActive(reward != null);
        if (reward is { } won) _widgetPool.GetTrackedInstance(this, _guiId, RewardWidgetTemplate, RewardWidgetContainer).Show(won, default);
        _ = ShowPositionChangeAsync(result, _cancelAsyncTaksOnHide.Token);
    }

    /// <summary>Shows the widget for matches that don't change the ranking.</summary>
    public void ShowOnlyOpponent(AvatarData avatar, string name)
    {
        ShowOpponent(avatar, name, isAlone: true);
        SeasonStillRunningContainer.SetActive(false);
        SeasonNotRunningContainer.SetActive(false);
        SceneObject.SetActive(true);
    }

    public void Hide()
    {
        Cleanup();
        SceneObject.SetActive(false);
    }

    /// <summary>Does nothing: the change is shown as soon as the place is known.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "The result's own numbers tell the place.")]
    public void ShowPositionChange(bool isShown) { }

    /// <summary>Clears the widget and stops waiting for a place from the server.</summary>
    public void Cleanup()
    {
        _cancelAsyncTaksOnHide.Cancel();
        _cancelAsyncTaksOnHide = new();
        _widgetPool?.ReturnAllTrackedInstances(this);
        LeagueEmblem.Sprite = null;
    }

    public static BattleEndScreenPvpRewardWidget Create(VerticalLayout parent, float width)
    {
        var place = Shape.New<RectTransform>("Opponent", "", parent).Size(width, Height);
        // The component belongs to the frame's object, so that both are shown and hidden together.
        var it = parent.SceneObject.Add<BattleEndScreenPvpRewardWidget>();
        it.AvatarTemplate = PoolableWidget.CreateTemplate<PlayerAvatarWidget>(it, 150, 150);
        it.AvatarContainer = Slot("Avatar", place, Align.UpperLeft, 12, -6, 150, 150);
        it.PlayerNameText = Text("", "body.center", place, Align.LowerLeft, -14, 0, 202, 40, Align.MiddleCenter);

        var season = Shape.New<RectTransform>("Season", "", place).Stretch(196);
        it.SeasonStillRunningContainer = season.SceneObject;
        it.RatingChangeText = LabelExtensions.Term("Rating", "title", season, Align.UpperLeft, 0, -2, 420, 70, Align.MiddleLeft);
        it.LoadingViewManager = LoadingViewManager.Create(season, 70);
        var position = At(Shape.New<RectTransform>("Position", "", season), Align.LowerLeft, 0, 10, 440, 130);
        it.PvpPositionGroup = position.SceneObject.Add<CanvasGroup>();
        it.PositionTitleText = LabelExtensions.Term("Title", "caption", position, Align.UpperLeft, 0, 0, 260, 36, Align.MiddleLeft);
        it.NewPositionText = LabelExtensions.Term("New", "heading", position, Align.UpperLeft, 0, -36, 260, 54, Align.MiddleLeft);
        it.NewPositionText.Label.Color = Theme.Color("gold");
        it.PositionChangeText = LabelExtensions.Term("Change", "caption", position, Align.LowerLeft, 0, 0, 440, 36, Align.MiddleLeft);
        it.PositionChangeCanvasGroup = it.PositionChangeText.SceneObject.Add<CanvasGroup>();
        it.LeagueEmblem = At(Shape.New<Image>("League", "icon", season), Align.UpperRight, -196, -6, 130, 130);
        it._leagueName = Text("", "caption.center", it.LeagueEmblem, Align.LowerCenter, 0, -34, 190, 32, Align.MiddleCenter);
        it.LeagueEmblemCanvasGroup = it.LeagueEmblem.SceneObject.Add<CanvasGroup>();
        it.RewardWidgetContainer = Slot("Reward", season, Align.MiddleRight, -8, 0, 150, 158);
        it.RewardWidgetTemplate = PoolableWidget.CreateTemplate<RewardWidget>(it, 150, 158);
        it.EventContainer = it.RewardWidgetContainer.SceneObject;

        var over = LabelExtensions.Term("SeasonOver", "body.center", place, Align.MiddleCenter, 90, 0, width - 220, 60);
        over.Show("UI/BattleEndScreen_Pvp_SeasonOver");
        it.SeasonNotRunningContainer = over.SceneObject;
        return it;
    }

    /// <param name="isAlone">Whether the widget has no ranking to show. Then the name stands beside the avatar.</param>
    private void ShowOpponent(AvatarData avatar, string? name, bool isAlone)
    {
        Cleanup();
        PlayerNameText.Text = PlayerText.Of(name);
        PlayerNameText.Style(isAlone ? "title" : "body.center");
        // The name has an enemy's colour, because the player's own heroes are shown right below it.
        PlayerNameText.In("enemy+35");
        PlayerNameText.Alignment = isAlone ? Align.MiddleLeft : Align.MiddleCenter;
        At(PlayerNameText, isAlone ? Align.UpperLeft : Align.LowerLeft, isAlone ? 190 : -14, isAlone ? -43 : 40, isAlone ? 700 : 202, isAlone ? 76 : 40);
        var size = PlayerNameText.Transform.Parent!.Get<LayoutElement>()!;
        size.MinHeight = size.PreferredHeight = isAlone ? AloneHeight : Height;
        _widgetPool.GetTrackedInstance(this, _guiId, AvatarTemplate, AvatarContainer).Show(avatar);
    }

    private async Task ShowPositionChangeAsync(BattleEndScreen.PvpBattleEndResult result, CancellationToken cancelled)
    {
        int position;
        try
        {
            position = await result.NewPosition;
        }
        catch (Exception e)
        {
            // An error here must not stop the rest of the screen, which doesn't depend on the ranking.
            if (cancelled.IsCancellationRequested || this == null) return;
            if (e is not OperationCanceledException) Log.Exception(e);
            // No place will come any more, so the loading animation ends.
            LoadingViewManager.SetLoadingState(false);
            return;
        }
        // The screen may have been closed while it waited.
        if (cancelled.IsCancellationRequested || this == null) return;
        KalnLocalization.Ui.BattleEndScreen_Pvp_NewPosition(NewPositionText, position);
        // Lower places are better. A player without an old place has not risen.
        var change = (result.OldPosition ?? position) - position;
        if (change != 0)
        {
            KalnLocalization.Ui.BattleEndScreen_Pvp_PositionChange(PositionChangeText, change, result.LeagueVisualId);
            KalnLocalization.Ui.BattleEndScreen_Pvp_NewPositionTitle(PositionTitleText);
            LeagueEmblemCanvasGroup.Alpha = 1;
        }
        else KalnLocalization.Ui.BattleEndScreen_Pvp_PositionTitle(PositionTitleText);
        PositionChangeCanvasGroup.Alpha = change == 0 ? 0 : 1;
        PvpPositionGroup.Alpha = 1;
        LoadingViewManager.SetLoadingState(false);
    }
}
