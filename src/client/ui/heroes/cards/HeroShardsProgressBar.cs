using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The player's shards for a hero: its own, or those of the event that brings it. A tap leads to places with more shards.</summary>
public sealed class HeroShardsProgressBar : Behaviour
{
    private RectProgressBar _rectProgressBar = null!;
    private Image _shardImage = null!, _hreResourceImage = null!;
    private TextLabel _unlockText = null!;
    private UserProgression _player = null!;
    private IViewCommandExecutor? _viewCommandExecutor;
    private IUnitModel? _currentUnitModel;
    private bool _showAsPartOfHreEvent, _showAsPartOfLegEvent;

    internal string Words => _unlockText.Text;

    /// <param name="onTapped">Called on a tap; null to show where shards are found.</param>
    public static HeroShardsProgressBar Create(EngineObject parent, UserProgression? player, IViewCommandExecutor viewCommandExecutor, Action? onTapped = null)
    {
        var row = Row(parent, 14, "line");
        var it = row.SceneObject.Add<HeroShardsProgressBar>();
        (it._player, it._viewCommandExecutor) = (player!, viewCommandExecutor);
        it._shardImage = Sign("person", "white", row, 96);
        var words = Stack(row, 6).Grow();
        it._unlockText = Text("", "body", words);
        it._rectProgressBar = Progress(words, "bar.fill", 40);
        it._hreResourceImage = Sign("star", "gold", row, 56);
        row.Tap(onTapped ?? (() => it.HandleOnHeroShardClicked()));
        return it;
    }

    /// <summary>Shows the shards that count for the hero at the moment.</summary>
    public void Show(IUnitModel unit)
    {
        var status = KalnHeroDetailsScreen.GetWayTo(unit, _player);
        Show(unit, status.GetShardAmount(true), status.GetRequiredShardAmount(true), false, false, status.IsInCurrentHre, !status.IsInCurrentHre && status.IsInCurrentLeg);
    }

    /// <summary>Writes where the hero comes from, for players who don't have a shard yet.</summary>
    public void SayWhereFrom(IUnitModel unit)
    {
        if (!KalnHeroDetailsScreen.GetWayTo(unit, _player).Discovered && !unit.IsPendingUnlock()) _unlockText.Say(text => KalnHeroDetailsScreen.SayWhereFrom(text, _player, unit));
    }

    public void Show(IUnitModel currentUnitModel, int currentValue, int maxValue, bool hideNumbers, bool hideUnlockText, bool showAsPartOfHreEvent, bool showAsPartOfLegEvent)
    {
        (_currentUnitModel, _showAsPartOfHreEvent, _showAsPartOfLegEvent) = (currentUnitModel, showAsPartOfHreEvent, showAsPartOfLegEvent);
        var isOfEvent = showAsPartOfHreEvent || showAsPartOfLegEvent;
        // After an event's last level no further shards are needed.
        var isDone = maxValue <= 0;
        var filling = _rectProgressBar.ResizeableProgressBar.GetInChildren<Image>(true)[^1];
        filling.Style(showAsPartOfHreEvent ? "bar.fill.gold" : showAsPartOfLegEvent ? "bar.fill.green" : "bar.fill");
        var looks = KalnVisuals.ShardProgressBarSprites();
        if ((showAsPartOfHreEvent ? looks.HRE : showAsPartOfLegEvent ? looks.LEG : looks.Default) is { } own) (filling.Sprite, filling.Color) = (own, Color.White);
        _rectProgressBar.Init(isDone ? 1 : maxValue, updateText: !hideNumbers && !isDone, hideText: hideNumbers || isDone);
        _rectProgressBar.ImmediatelySetValue(isDone ? 1 : currentValue);
        _unlockText.SceneObject.SetActive(!hideUnlockText);
        if (isOfEvent && BringsNow(currentUnitModel.Id))
            _unlockText.Say(KalnLocalization.HeroReleaseScreenLoca.HeroDetailsScreen_UnlockText, currentUnitModel.Id, currentUnitModel.GetProperties().FactionId ?? "");
        else _unlockText.Say(KalnLocalization.Ui.HeroShardsProgressBar_Unlock_Text, currentUnitModel.Id, false);
        _hreResourceImage.SceneObject.SetActive(isOfEvent);
        (_hreResourceImage.Sprite, _hreResourceImage.Color) = RewardWidget.SignOf(showAsPartOfHreEvent ? ResourceType.hreShards : ResourceType.legendaryEventShards);
        _shardImage.Sprite = KalnVisuals.UnitRoundPortraitSprite(currentUnitModel.Id);
    }

    /// <param name="onClose">Called when the player comes back from the places with shards.</param>
    public void HandleOnHeroShardClicked(Action? onClose = null)
    {
        if (_viewCommandExecutor is null || _currentUnitModel is null) return;
        if (_showAsPartOfHreEvent && IsRunning(_player.HeroReleaseEventProgression.GetVisibleLiveEvent(out var release, out _), release)) _viewCommandExecutor.ToHeroReleaseEvent(true, false);
        // The shards of a legendary event remain when it is over, but the next event brings another hero.
        else if (_showAsPartOfLegEvent && _player.LegendaryEventProgression.IsUnlockableUnit(_currentUnitModel.Id)
            && IsRunning(_player.LegendaryEventProgression.GetVisibleLiveEvent(out var legendary, out _), legendary)) _viewCommandExecutor.ToLegendaryEvent(true);
        else if (_showAsPartOfHreEvent) Find(ResourceCategory.Global, nameof(ResourceType.hreShards), onClose);
        else if (_showAsPartOfLegEvent) Find(ResourceCategory.Global, nameof(ResourceType.legendaryEventShards), onClose);
        else Find(ResourceCategory.Shards, _currentUnitModel.Id, onClose);
    }

    /// <summary>Whether a running event brings the hero. Shards of an event may remain when no more can be found.</summary>
    private bool BringsNow(string unitId) => _player.HeroReleaseEventProgression.GetActiveLiveEventComponent(out var release) && release.unlockableHero.heroId == unitId
        || _player.LegendaryEventProgression.GetActiveLiveEventComponent(out var legendary) && legendary.unlockableHero.heroId == unitId;

    private bool IsRunning(bool isVisible, LiveEventProgressionData? liveEvent) => isVisible && liveEvent!.GetState(_player.TimeSource) is LiveEventState.Active or LiveEventState.Grace;

    private void Find(ResourceCategory category, string resource, Action? onClose) =>
        _viewCommandExecutor!.ShowWhereToFindResourcePopup(_currentUnitModel, category, resource, null, null, onClose, true, true);
}
