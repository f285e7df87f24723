using Art;
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<PvpSeasonEndPopup> pvpSeasonEndPopup => field ??= Create<PvpSeasonEndPopup>();
}

/// <summary>How a season of the arena went: the league that follows, the place, and the chest.</summary>
public sealed class PvpSeasonEndPopup : PanelPopup
{
    private const float Emblem = 300, ChestSize = 210;

    private Action? _onOkTapped;
    private Image _emblem = null!, _light = null!, _chest = null!;
    private TextLabel _league = null!, _change = null!, _rating = null!, _position = null!, _trophies = null!, _chestName = null!, _button = null!;
    private SceneObject _rewards = null!, _noRewards = null!;

    protected override string Title => "UI/PvP_EndOfSeasonPopup_Title";
    protected override bool HasCloseButton => false;
    protected override bool ClosesBesidePanel => false;

    public static PvpLeagueChange GetLeagueChange(int leagueDiff, int amountOfMissedSeasons) =>
        amountOfMissedSeasons > 0 ? PvpLeagueChange.missed : leagueDiff < 0 ? PvpLeagueChange.down : leagueDiff == 0 ? PvpLeagueChange.stay : PvpLeagueChange.up;

    /// <param name="finalPosition">Counted from 0.</param>
    /// <param name="leagueDiff">Positive for whoever rises.</param>
    public void Show(
        Action onOkTapped, bool hasRewards, string? chestType, int chestTier, string? chestNameLocalizationTerm, int finalRating, int finalPosition, string newLeagueId, int leagueDiff,
        int amountOfMissedSeasons, int trophiesGained)
    {
        _onOkTapped = onOkTapped;
        _emblem.Sprite = LeagueLook.EmblemOf(newLeagueId);
        _league.Say($"PvP/Title_{newLeagueId}").In(LeagueLook.ColorOf(newLeagueId));
        KalnLocalization.Ui.Pvp_EndOfSeasonPopup_LeagueChangeText(_change.Get<Localize>()!, GetLeagueChange(leagueDiff, amountOfMissedSeasons), amountOfMissedSeasons);
        _change.In(leagueDiff > 0 ? "green+15" : leagueDiff < 0 ? "enemy+35" : "text");
        _light.Color = Theme.Color(leagueDiff < 0 ? "enemy/35" : "gold/55");
        _rating.Text = Numbers.Write(finalRating);
        _position.Text = Numbers.Write(finalPosition + 1);
        _trophies.Text = $"+{Numbers.Write(trophiesGained)}";
        _rewards.SetActive(hasRewards);
        _noRewards.SetActive(!hasRewards);
        _button.Say(hasRewards ? "UI/PvP_EndOfSeasonPopup_OpenButton_Label" : "UI/PvP_EndOfSeasonPopup_OkButton_Label");
        if (hasRewards)
        {
            _chest.Sprite = ThingArt.Get("chest", ChestLook.ColorOf(chestType), 256);
            _chestName.Say(chestNameLocalizationTerm ?? "");
        }
        SoundPlayer.Instance?.PlaySfx(new SoundEvent { wwiseEvent = leagueDiff < 0 ? "popupOpen" : "heroRankUpJingle" });
        AnimateShow();
        _emblem.Pop(0.2f, leagueDiff > 0 ? 2.2f : 1.3f);
        _chest.Pop(0.7f);
    }

    public void OnOpenButton()
    {
        // Who taps twice wants it once.
        var onOkTapped = _onOkTapped;
        _onOkTapped = null;
        if (onOkTapped == null) return;
        AnimateHide();
        onOkTapped();
    }

    /// <summary>What was won wants to be taken.</summary>
    public override void HandleOnBackButtonPressed() => OnOpenButton();

    protected override void Build()
    {
        var top = Shape.New<RectTransform>("League", "", Body).Size(0, Emblem);
        _light = Light("gold/55", top, Align.MiddleCenter, 0, 0, Emblem * 2, Emblem * 2);
        _emblem = Picture(null, top, Align.MiddleCenter, 0, 0, Emblem, Emblem);
        _league = Text("", "display", Body).Rim(4);
        (_league.MinSize, _league.MaxSize) = (50, 96);
        _change = Text("", "body.center", Body);
        if (_change.Get<Localize>() == null) _change.SceneObject.Add<Localize>();
        var facts = Row(Body, 12, "line");
        (facts.Padding, facts.ExpandWidth) = (new(16, 16, 16, 16), true);
        _rating = Number("UI/PvP_Tooltip_RatingPoints");
        _position = Number("UI/PvP_Tooltip_Position");
        _trophies = Number("UI/PvP_Tooltip_LifetimeTrophies");
        var rewards = Stack(Body, 6);
        _rewards = rewards.SceneObject;
        var place = Shape.New<RectTransform>("Chest", "", rewards).Size(0, ChestSize);
        Light("gold/45", place, Align.MiddleCenter, 0, 0, ChestSize * 2, ChestSize * 2);
        _chest = Picture(null, place, Align.MiddleCenter, 0, 0, ChestSize, ChestSize);
        _chestName = Text("", "heading.center", rewards);
        _noRewards = Text("UI/PvP_EndOfSeasonPopup_NoRewards", "body.center", Body).In("muted").SceneObject;
        var button = Act("UI/PvP_EndOfSeasonPopup_OpenButton_Label", "button.primary", Body, OnOpenButton).Main().Breathe(0.012f);
        _button = button.GetInChildren<TextLabel>(inactive: true)[0];

        TextLabel Number(string term)
        {
            var fact = Stack(facts, 2).Grow();
            var value = Text("", "title.center", fact);
            Text($"{term}_Title", "caption.center", fact);
            fact.Tap(() => TooltipManager?.ShowTitleDescription(fact.SceneObject, ArrowPosition.Down, (title, text) =>
            {
                title.Show($"{term}_Title");
                text.Show($"{term}_Description");
            }));
            return value;
        }
    }
}
