#nullable disable annotations
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// How the battle ended: stars, what became of the heroes, and where to go from here. It is revealed step by step; only then do taps count.
/// The screen computes no result.
/// </summary>
public sealed class BattleEndScreen : Behaviour
{
    /// <summary>One hero, as the battle left it.</summary>
    public sealed class UnitEndResult
    {
        public string UnitId;
        public EntityId UnitEntityId;
        public int MaxHP, RemainingHP;
        public bool IsDead;

        public override string ToString() => $"[UnitEndResult UnitId: {UnitId}, UnitEntityId: {UnitEntityId}, IsDead: {IsDead}]";
    }

    public const int MaxStars = 3;
    private const int Order = 950, InRow = 5;
    private const float SecondsBetweenStars = 0.3f, SecondsBeforeButtons = 0.3f, PopSeconds = 0.2f;

    private readonly List<SceneObject> _stars = [], _portraits = [];
    private RectTransform _panel;
    private TextLabel _outcome, _noHeroesDeployedText, _continueText, _retryText;
    private SceneObject _starsContainer;
    private Button _continue, _retry;
    private CanvasGroup _buttons;
    private Action _onScreenClosed, _onRetry;

    /// <summary>Whether the reveal is over.</summary>
    public bool IsReady => _buttons.Interactable;
    public int ShownStars => _stars.Count(star => star.ActiveSelf);

    /// <summary>A new screen over everything else; it goes with the answer.</summary>
    public static BattleEndScreen Create()
    {
        var screen = new SceneObject("BattleEndScreen", typeof(Canvas), typeof(CanvasScaler), typeof(Raycaster));
        screen.Get<CanvasScaler>()!.Expand = true;
        screen.Get<Canvas>()!.SortingOrder = Order;
        return screen.Add<BattleEndScreen>();
    }

    /// <summary>Shows how a battle ended that is still on the board.</summary>
    /// <inheritdoc cref="ShowVictory"/>
    public static void Open(KalnMainView battle, BattleEndReason reason, Action onScreenClosed, Action onRetry)
    {
        var heroes = GetUnitResults(battle.Runner.Match.GetState(), battle.GameViews.FirstPlayerEntityIdOfHumanOnThisDevice);
        if (reason == BattleEndReason.PlayerWon) Create().ShowVictory(GetStars(heroes), heroes, onScreenClosed, onRetry);
        else Create().ShowDefeat(heroes, onScreenClosed, onRetry);
    }

    /// <summary>Heroes in the order of the match.</summary>
    public static List<UnitEndResult> GetUnitResults(IMatchState state, EntityId player) => state.GetAllOriginalUnitsOfPlayer(player, onlyAlive: false).ConvertAll(unit =>
    {
        var isDead = !unit.IsAlive(state);
        return new UnitEndResult
        {
            UnitId = unit.GetUnitId(), UnitEntityId = unit.Id, IsDead = isDead, MaxHP = unit.GetStat(StatType.Health, StatPart.Maximum),
            RemainingHP = isDead ? 0 : unit.GetStat(StatType.Health, StatPart.Current),
        };
    });

    /// <summary>Each lost hero costs a star, but the last one stays with the winner.</summary>
    public static int GetStars(List<UnitEndResult> unitsResults) => Math.Max(1, MaxStars - unitsResults.Count(result => result.IsDead));

    /// <param name="onScreenClosed">Goes on to what comes next.</param>
    /// <param name="onRetry">None takes the choice away.</param>
    public void ShowVictory(int starsEarned, List<UnitEndResult> unitsResults, Action onScreenClosed, Action onRetry) =>
        Show("UI/BattleEndScreen_Victory", "gold", starsEarned, unitsResults, "UI/BattleEndScreen_Next", onScreenClosed, onRetry);

    /// <inheritdoc cref="ShowVictory"/>
    public void ShowDefeat(List<UnitEndResult> unitsResults, Action onScreenClosed, Action onRetry) =>
        Show("UI/BattleEndScreen_Defeat", "enemy+20", 0, unitsResults, "UI/BattleEndScreen_Leave", onScreenClosed, onRetry);

    public void HandleOnBackToMapTapped() => Leave(_onScreenClosed);
    public void HandleOnRetryTapped() => Leave(_onRetry);

    protected override void OnCreated()
    {
        Shape.New<Image>("Scrim", "scrim", this).Stretch().RaycastTarget = true;
        _panel = Panel("panel", this, Align.MiddleCenter, 0, 0, 960, 1180).RectTransform;
        _outcome = Text("", "display", _panel, Align.UpperCenter, 0, -50, 900, 140, Align.MiddleCenter);
        _starsContainer = At(Shape.New<RectTransform>("Stars", "", _panel), Align.UpperCenter, 0, -210, 600, 190).SceneObject;
        for (var i = 0; i < MaxStars; i++)
        {
            // The middle one stands a little higher.
            var (x, y) = ((i - 1) * 190, i == 1 ? 12 : -12);
            Sign("star", "ink", _starsContainer, Align.MiddleCenter, x, y, 180);
            _stars.Add(Sign("star", "gold", _starsContainer, Align.MiddleCenter, x, y, 160).SceneObject);
        }
        _noHeroesDeployedText = Text(HudTexts.Get("UI/BattleEndScreen_NoHeroes"), "body.center", _panel, Align.MiddleCenter, 0, -40, 800, 60, Align.MiddleCenter);
        var row = At(Shape.New<RectTransform>("Buttons", "", _panel), Align.LowerCenter, 0, 48, 864, 280);
        _buttons = row.SceneObject.Add<CanvasGroup>();
        (_continue, _continueText) = Choice("Continue", HandleOnBackToMapTapped);
        (_retry, _retryText) = Choice("Retry", HandleOnRetryTapped);

        (Button, TextLabel) Choice(string name, Action onTap)
        {
            var button = At(Shape.New<Button>(name, "button.primary", row).Text(name), Align.LowerCenter, 0, 0, 600, 124);
            button.Clicked.Add(onTap);
            return (button, button.GetInChildren<TextLabel>(inactive: true)[0]);
        }
    }

    private void Show(
        string outcome, string color, int stars, List<UnitEndResult> unitsResults, string continueTerm, Action onScreenClosed, Action onRetry)
    {
        (_onScreenClosed, _onRetry) = (onScreenClosed, onRetry);
        (_outcome.Text, _outcome.Color) = (HudTexts.Get(outcome).ToUpperInvariant(), Theme.Color(color));
        _continueText.Text = HudTexts.Get(continueTerm).ToUpperInvariant();
        _retryText.Text = HudTexts.Get(stars == MaxStars ? "UI/BattleEndScreen_PlayAgain" : "UI/BattleEndScreen_Retry").ToUpperInvariant();
        _continue.SceneObject.SetActive(onScreenClosed != null);
        _retry.SceneObject.SetActive(onRetry != null);
        // The likelier way on is golden and above.
        var (first, second) = stars > 0 && onScreenClosed != null || onRetry == null ? (_continue, _retry) : (_retry, _continue);
        At(first.Style("button.primary"), Align.UpperCenter, 0, 0, 600, 124);
        At(second.Style("button"), Align.LowerCenter, 0, 0, 600, 124);
        ShowUnitPortraits(unitsResults);
        foreach (var star in _stars) star.SetActive(false);
        (_buttons.Alpha, _buttons.Interactable) = (0, false);
        Run(Reveal(stars));
    }

    private void ShowUnitPortraits(List<UnitEndResult> unitsResults)
    {
        foreach (var portrait in _portraits) Destroy(portrait);
        _portraits.Clear();
        _noHeroesDeployedText.SceneObject.SetActive(unitsResults.Count == 0);
        for (var i = 0; i < unitsResults.Count; i++)
        {
            var (result, inRow) = (unitsResults[i], Math.Min(InRow, unitsResults.Count - i / InRow * InRow));
            var x = (i % InRow - (inRow - 1) / 2f) * 172;
            var face = At(Shape.New<Image>("Portrait", "icon", _panel), Align.UpperCenter, x, -440 - i / InRow * 200, 148, 148);
            face.Sprite = KalnVisuals.UnitSprite(UnitNamingConventions.GetUnitIdForUniverse(result.UnitId)) ?? UnitArt.Portrait(result.UnitId, 256);
            Shape.New<Image>("Frame", "frame.own", face).Stretch(-4, -4, -4, -4);
            if (result.IsDead)
            {
                face.Color = new(0.35f, 0.35f, 0.42f);
                Sign("close", "enemy", face, Align.MiddleCenter, 0, 0, 110);
            }
            Bar(face, Align.LowerCenter, 0, -24, 148, 18, result.MaxHP < 1 ? 0 : Math.Clamp((float)result.RemainingHP / result.MaxHP, 0, 1), "bar.fill");
            _portraits.Add(face.SceneObject);
        }
    }

    private IEnumerator Reveal(int stars)
    {
        for (var i = 0; i < Math.Min(stars, MaxStars); i++)
        {
            yield return new WaitSeconds(SecondsBetweenStars, realTime: true);
            _stars[i].SetActive(true);
            for (float time = 0; time < PopSeconds; time += Clock.RealDelta)
            {
                var scale = 1 + 1.2f * (1 - time / PopSeconds);
                _stars[i].Transform.LocalScale = new(scale, scale, 1);
                yield return null;
            }
            _stars[i].Transform.LocalScale = Vector3.One;
        }
        yield return new WaitSeconds(SecondsBeforeButtons, realTime: true);
        (_buttons.Alpha, _buttons.Interactable) = (1, true);
    }

    private void Leave(Action then)
    {
        if (!IsReady || then == null) return;
        Destroy(SceneObject);
        then();
    }
}
