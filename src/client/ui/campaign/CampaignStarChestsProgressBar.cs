using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The stars that were won in a part of a campaign, and the chests that they open. Newly won stars can be left out until they have flown to the bar.</summary>
public sealed class CampaignStarChestsProgressBar : Behaviour
{
    private const float Width = 530, Left = 238, SecondsToAnimateProgressBar = 0.7f;

    private readonly List<StarChest> _chests = [];
    private IProductProgression _products = null!;
    private IViewCommandExecutor _commands = null!;
    private Action _onClaim = null!;
    private TextLabel _stars = null!, _of = null!, _how = null!;
    private Image _star = null!, _fill = null!;
    private RectTransform _track = null!;
    private CampaignStarChestStateForPart _state;
    private int _shownStars, _amountToAnimateLater;

    /// <summary>The stars at which the bar has stopped for a chest. It is kept until the player sees the bar move on after opening the chest.</summary>
    private int? _waitedAt;
    private Tween? _count;

    /// <summary>The place to which stars fly.</summary>
    internal Image Star => _star;

    public static CampaignStarChestsProgressBar Create(EngineObject panel, IViewCommandExecutor commands, IProductProgression products, Action onClaim, Action onStarsTapped)
    {
        var whole = Shape.New<RectTransform>("StarChests", "", panel).Stretch();
        var it = whole.SceneObject.Add<CampaignStarChestsProgressBar>();
        (it._commands, it._products, it._onClaim) = (commands, products, onClaim);
        it._star = Sign("star", "gold", whole, Align.MiddleLeft, 26, 12, 84).Tell(onStarsTapped);
        it._stars = Text("", "title", whole, Align.MiddleLeft, 118, 20, 110, 64);
        it._of = Text("", "caption", whole, Align.MiddleLeft, 120, -28, 110, 34);
        foreach (var words in (TextLabel[])[it._stars, it._of]) words.Tell(onStarsTapped);
        it._how = Text("", "caption", whole, Align.UpperLeft, Left, -12, Width, 32).In("muted+30").Tell(onStarsTapped);
        it._track = At(Shape.New<RectTransform>("Track", "", whole), Align.MiddleLeft, Left, 4, Width, 118);
        var bar = Panel("bar", it._track, Align.MiddleLeft, 0, 6, Width, 26);
        it._fill = Shape.New<Image>("Fill", "bar.fill.gold", bar).Stretch(2, 2, 2, 2);
        return it;
    }

    /// <param name="amountToAnimateLater">Stars that are added later by <see cref="AnimateDelayedAmount"/>.</param>
    /// <param name="battles">The number of the part's battles.</param>
    /// <param name="battlesWithoutStars">How many battles without stars the part begins with.</param>
    public void Setup(CampaignStarChestStateForPart state, int amountToAnimateLater, int battles, int battlesWithoutStars)
    {
        _count?.Destroy();
        var all = state.StarsForPartConfig;
        if (all != _state.StarsForPartConfig) _waitedAt = null;
        else if (_state.IsPendingClaim && state.AmountClaimed > _state.AmountClaimed) _waitedAt = all[_state.AmountClaimed].stars;
        _state = state;
        _of.Say("UI/CampaignScreen_StarsOf", ("REQUIRED", CampaignProgression.MAX_STARS * (battles - battlesWithoutStars)));
        // A player who has won only battles without stars reads where the stars begin, instead of suspecting a mistake.
        if (state.AmountOfStars == 0 && battlesWithoutStars > 0) _how.Say("UI/CampaignScreen_Stars_From", ("BATTLE", battlesWithoutStars + 1));
        else _how.Say(state.IsPendingClaim && state.AmountOfStars > all[state.AmountClaimed].stars ? "UI/CampaignScreen_Stars_Chest" : "UI/CampaignScreen_Stars_How");
        _how.SceneObject.SetActive(!state.IsFinished);
        while (_chests.Count < all.Count) _chests.Add(StarChest.Create(_track, OnTapped));
        for (var i = 0; i < _chests.Count; i++)
        {
            _chests[i].SceneObject.SetActive(i < all.Count);
            if (i < all.Count) _chests[i].Show(i, all[i].stars, Width * all[i].stars / all[^1].stars, Kind(i), _products.GetChestType(new(all[i].chestId)));
        }
        _amountToAnimateLater = Math.Clamp(amountToAnimateLater, 0, state.AmountOfStars);
        ShowAmount(state.AmountOfStars - _amountToAnimateLater);

        RoadState Kind(int i) => i < state.AmountClaimed ? RoadState.Done : i > state.AmountClaimed ? RoadState.Locked : state.IsPendingClaim ? RoadState.Ready : RoadState.Ahead;
    }

    public void ShowDelayedAmountInstantly()
    {
        _count?.Destroy();
        ShowAmount(_state.AmountOfStars);
        _amountToAnimateLater = 0;
    }

    public void AnimateDelayedAmount()
    {
        var (from, to) = (_shownStars, _shownStars + _amountToAnimateLater);
        _amountToAnimateLater = 0;
        _star.Pop(from: 1.5f);
        _count = Tween.To(this, () => (float)from, stars => ShowAmount((int)MathF.Round(stars)), to, SecondsToAnimateProgressBar, Ease.CubicOut).OnDone(() => TellReached(from));
    }

    /// <summary>Moves the bar on to the player's present stars after the chest at which it had stopped was opened.</summary>
    /// <returns>Whether the bar moves.</returns>
    public bool AnimateProgress()
    {
        if (_waitedAt is not { } from) return false;
        _waitedAt = null;
        var to = GetReached(_shownStars);
        if (to <= from) return false;
        _count?.Destroy();
        _count = Tween.To(this, () => (float)from, Fill, to, SecondsToAnimateProgressBar, Ease.CubicOut).OnDone(() => TellReached(from));
        return true;
    }

    /// <summary>Shows that the stars have reached the next chest, if they have.</summary>
    private void TellReached(int from)
    {
        if (!_state.IsPendingClaim || from >= _state.StarsForPartConfig[_state.AmountClaimed].stars) return;
        _chests[_state.AmountClaimed].Open();
        SoundPlayer.Instance?.OnMeterFilledUp();
    }

    private void ShowAmount(int stars)
    {
        _shownStars = stars;
        _stars.Text = Numbers.Write(stars);
        if (!_state.IsFinished) _chests[_state.AmountClaimed].ShowProgress(stars, _state.StarsForPartConfig[_state.AmountClaimed].stars);
        Fill(_waitedAt ?? GetReached(stars));
    }

    /// <summary>The number of stars to which the bar is filled. It stops at a chest until that is opened.</summary>
    private int GetReached(int stars) =>
        _state.StarsForPartConfig is [.., var last] all ? Math.Min(stars, (_state.IsPendingClaim ? all[_state.AmountClaimed] : last).stars) : 0;

    private void Fill(float stars) =>
        _fill.RectTransform.AnchorMax = new(_state.StarsForPartConfig is [.., var last] ? stars / last.stars : 0, 1);

    private void OnTapped(int chest)
    {
        // Chests are opened in their order: a tap on any earned chest opens the first one.
        if (_state.IsPendingClaim && chest >= _state.AmountClaimed && _state.AmountOfStars >= _state.StarsForPartConfig[chest].stars) _onClaim();
        else if (chest < _state.AmountClaimed) this.Tooltips()?.ShowDescription(_chests[chest].SceneObject, ArrowPosition.Down, text => text.Show("UI/BattlePass_Claim_Claimed"));
        else _commands.ShowGenericChestContentPopup(new ChestId(_state.StarsForPartConfig[chest].chestId));
    }

    private sealed class StarChest : Behaviour
    {
        private Image _picture = null!, _light = null!, _tick = null!;
        private TextLabel _needed = null!;
        private int _index;

        public static StarChest Create(EngineObject track, Action<int> onTap)
        {
            var place = At(Shape.New<RectTransform>("StarChest", "", track), Align.MiddleLeft, 0, 12, 96, 96);
            var it = place.SceneObject.Add<StarChest>();
            it._light = Light("gold", place, Align.MiddleCenter, 0, 0, 190, 190);
            it._picture = Picture(null, place, Align.MiddleCenter, 0, 0, 92, 92);
            it._tick = Tick(place, Align.LowerRight, 0, 6, 40);
            it._needed = Text("", "caption.center", place, Align.LowerCenter, 0, -32, 120, 32, Align.MiddleCenter).Rim().Tap(() => onTap(it._index));
            place.Tap(() => onTap(it._index));
            return it;
        }

        public void Open()
        {
            _picture.Pop(from: 1.8f);
            _needed.Pop(from: 1.6f);
        }

        /// <summary>Shows the progress to the next chest.</summary>
        public void ShowProgress(int stars, int needed) => _needed.Say(KalnLocalization.Ui.CampaignScreen_StarChests_TierInfo, Math.Min(stars, needed), needed);

        public void Show(int index, int stars, float x, RoadState state, string? type)
        {
            _index = index;
            RectTransform.AnchoredPosition = new(x, 12);
            SceneObject.Name = state == RoadState.Ready ? "ClaimStarChest" : "StarChest";
            var isDone = state == RoadState.Done;
            _picture.ShowChestImage(type, isOpen: isDone);
            _picture.Color = isDone ? new(0.55f, 0.58f, 0.7f) : Color.White;
            _picture.RectTransform.SizeDelta = new(state == RoadState.Ready ? 112 : 92);
            this.Breathe(state == RoadState.Ready ? 0.08f : 0);
            _light.SceneObject.SetActive(state is RoadState.Ready or RoadState.Ahead);
            _light.Color = Theme.Color(state == RoadState.Ready ? "gold" : "cyan/55");
            _tick.SceneObject.SetActive(isDone);
            _needed.Say(Numbers.Write(stars));
            _needed.In(isDone || state == RoadState.Ready ? "gold" : "muted");
        }
    }
}
