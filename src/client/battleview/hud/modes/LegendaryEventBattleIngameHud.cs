/*
 * Shows the waves of a legendary event together with a score bar, and defines a cell for one wave
 * or turn with its kill points. The display adds the bar to what its base class builds and passes
 * the scores on to it. In the cell, the public methods for waves and turns all lead to the private
 * Show, which clears the previous state before it activates one of five stacked plates. The cell's
 * parts exist only after Build, and its tap callback has to be set again after ResetWidget.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The waves of a legendary event, and the points for kills.</summary>
public sealed class LegendaryEventBattleIngameHud : WavesProgressHud
{
    internal LegendaryEventIngameProgressBar ProgressBar = null!;

    public void Show(int lastHighScore, int maxPoints) => ProgressBar.Show(lastHighScore, maxPoints);
    /// <summary>
    /// Only changes of the score during the battle ask for an animation; the high score and the
    /// maximum have to be set through Show.
    /// </summary>
    public void UpdateCurrentScore(int currentScore) => ProgressBar.UpdateCurrentScore(currentScore, animate: true);

    protected override void HideInternal()
    {
        base.HideInternal();
        ProgressBar.HideInternal();
    }

    protected override void Build()
    {
        base.Build();
        ProgressBar = AddScore<LegendaryEventIngameProgressBar>();
    }
}

/// <summary>A wave of a legendary event with the points for its kills.</summary>
public sealed class LegendaryEventWaveProgressHudWidget : PoolableWidget
{
    private const float WaveSize = 100, TurnSize = 80;

    internal SceneObject UpcomingWaveContainer = null!, OpenWaveContainer = null!, ClearedWaveContainer = null!, CurrentTurnContainer = null!, FutureTurnContainer = null!, TooltipAnchor = null!;
    internal TextLabel TurnCounterText = null!;
    internal Localize Killpoints = null!;
    internal Action<SceneObject>? OnTappedCallback;

    /// <summary>
    /// Without arguments the points are hidden, because null is passed on to ShowKillPoints.
    /// </summary>
    public void ShowUpcomingWave(int? killPoints = null, int? maxKillPoints = null) => Show(UpcomingWaveContainer, true, killPoints, maxKillPoints);
    public void ShowOpenWave(int? killPoints = null, int? maxKillPoints = null) => Show(OpenWaveContainer, true, killPoints, maxKillPoints);
    public void ShowClearedWave(int? killPoints = null, int? maxKillPoints = null) => Show(ClearedWaveContainer, true, killPoints, maxKillPoints);
    public void ShowCurrentTurn(int? killPoints = null, int? maxKillPoints = null) => Show(CurrentTurnContainer, false, killPoints, maxKillPoints);
    public void ShowNotCurrentTurn(int? killPoints = null, int? maxKillPoints = null) => Show(FutureTurnContainer, false, killPoints, maxKillPoints);

    public void DisableEverything()
    {
        // The kill points are left out here, since ShowKillPoints decides on them in every call of
        // Show.
        foreach (var it in (SceneObject[])[UpcomingWaveContainer, OpenWaveContainer, ClearedWaveContainer, CurrentTurnContainer, FutureTurnContainer, TurnCounterText.SceneObject]) it.SetActive(false);
    }

    /// <param name="killPoints">Null hides the points.</param>
    public void ShowKillPoints(int? killPoints, int? maxKillPoints)
    {
        // Only null hides the label, so 0 points are still shown. When it is hidden, its old text
        // stays in place unseen.
        Killpoints.SceneObject.SetActive(killPoints != null);
        if (killPoints is { } points) KalnLocalization.LegendaryEvent.Killpoints(Killpoints, points, maxKillPoints);
    }

    public void HandleOnTapped() => OnTappedCallback?.Invoke(TooltipAnchor);

    public override void ResetWidget(SceneObject template)
    {
        base.ResetWidget(template);
        // Keeps a reused cell from calling the owner of its previous use.
        OnTappedCallback = null;
    }

    protected override void Build()
    {
        TooltipAnchor = SceneObject;
        (UpcomingWaveContainer, OpenWaveContainer, ClearedWaveContainer) = (Plate("plate", ""), Plate("plate.gold", ""), Plate("plate", "check"));
        (CurrentTurnContainer, FutureTurnContainer) = (Plate("plate.gold", "dot"), Plate("plate", "dot"));
        TurnCounterText = Shape.New<TextLabel>("Counter", "heading.center", this).Stretch();
        // The negative offset puts the label below the cell's lower edge, where it doesn't cover
        // the plate.
        Killpoints = At(Shape.New<Localize>("Killpoints", "caption.center", this), Align.LowerCenter, 0, -34, 150, 32);
        // The hit area on the cell itself takes the pointer, so tapping doesn't depend on which
        // plate is active.
        var button = SceneObject.Add<Button>();
        (button.Target = SceneObject.Add<HitArea>()).RaycastTarget = true;
        button.Clicked.Add(HandleOnTapped);
        // Resting the pointer does the same as a tap, and does nothing while no callback is set.
        button.TellAtRest(HandleOnTapped);

        SceneObject Plate(string style, string sign)
        {
            var plate = Shape.New<Image>("Plate", style, this).Stretch();
            if (sign != "") Sign(sign, sign == "check" ? "green" : "muted", plate, sign == "check" ? Align.LowerRight : Align.MiddleCenter, 0, 0, 42);
            return plate.SceneObject;
        }
    }

    private void Show(SceneObject container, bool isWave, int? killPoints, int? maxKillPoints)
    {
        // Must come first: it switches off the plate of the previous state, and also the counter,
        // which is switched on again below for waves only.
        DisableEverything();
        this.Size(isWave ? WaveSize : TurnSize, isWave ? WaveSize : TurnSize);
        container.SetActive(true);
        TurnCounterText.SceneObject.SetActive(isWave);
        ShowKillPoints(killPoints, maxKillPoints);
    }
}
