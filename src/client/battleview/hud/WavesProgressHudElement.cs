/*
 * Draws one cell in a row of waves and turns. Build stacks five plates in the same place, and the
 * Show methods go through ShowWave or ShowTurn, which leave one plate active, set the cell's size
 * and swap its picture if a sprite is given. The parts are null until Build has run, so nothing
 * may be shown before that. Taps and rests end in callbacks that the owner sets; ResetWidget
 * clears them, so they must be set again after a reset.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A wave or a turn in a row of them.</summary>
public sealed partial class WavesProgressHudElement : PoolableWidget
{
    /// <summary>
    /// A disabled filler bar is dimmed to half and stays visible.
    /// </summary>
    private const float WaveSize = 100, TurnSize = 80, DisabledFillerBarAlpha = 0.5f, OverAlpha = 0.3f;

    internal SceneObject UpcomingWaveContainer = null!, OpenWaveContainer = null!, ClearedWaveContainer = null!, CurrentTurnContainer = null!, FutureTurnContainer = null!, TooltipAnchor = null!;
    internal Image UpcomingWaveImage = null!, OpenWaveImage = null!, ClearedWaveImage = null!, CurrentTurnImage = null!, FutureTurnImage = null!, FillerBar = null!;
    internal TextLabel TurnCounterText = null!;
    internal Action<SceneObject>? OnTappedCallback;

    /// <summary>Shows a tooltip when the pointer rests on the element, where a tap does nothing.</summary>
    internal Action<SceneObject>? OnRest;

    public void ShowUpcomingWave(Sprite? sprite = null) => ShowWave(UpcomingWaveImage, sprite, upcomingWave: true);
    public void ShowOpenWave(Sprite? sprite = null) => ShowWave(OpenWaveImage, sprite, openWave: true);
    public void ShowClearedWave(Sprite? sprite = null) => ShowWave(ClearedWaveImage, sprite, clearedWave: true);
    public void ShowCurrentTurn(Sprite? sprite = null) => ShowTurn(CurrentTurnImage, sprite, isCurrent: true);

    /// <param name="isOver">Whether the turn is already over.</param>
    public void ShowNotCurrentTurn(Sprite? sprite = null, bool isOver = false)
    {
        ShowTurn(FutureTurnImage, sprite, isCurrent: false);
        // Set in both cases because the CanvasGroup stays on the container: a cell that showed a
        // past turn at 0.3 would otherwise stay pale when it next shows a coming turn.
        FutureTurnContainer.GetOrAddComponent<CanvasGroup>().Alpha = isOver ? OverAlpha : 1;
    }

    public void ToggleEverything(bool upcomingWave, bool openWave, bool clearedWave, bool currentTurn, bool futureTurn, bool turnCounterText)
    {
        UpcomingWaveContainer.SetActive(upcomingWave);
        OpenWaveContainer.SetActive(openWave);
        ClearedWaveContainer.SetActive(clearedWave);
        CurrentTurnContainer.SetActive(currentTurn);
        FutureTurnContainer.SetActive(futureTurn);
        TurnCounterText.SceneObject.SetActive(turnCounterText);
        // Dims the filler bar at every change of state, so a caller that wants it bright must call
        // SetFillerBarEnabled(true) after the Show method, not before it.
        SetFillerBarEnabled(false);
    }

    public void SetPreferredSquareSize(float size) => this.Size(size, size);
    public void SetFillerBarEnabled(bool enabled) => FillerBar.Color = FillerBar.Color.WithAlpha(enabled ? 1 : DisabledFillerBarAlpha);
    public void SetFillerBarSprite(Sprite? sprite) => FillerBar.Sprite = sprite ?? FillerBar.Sprite;
    public void HandleOnTapped() => OnTappedCallback?.Invoke(TooltipAnchor);

    // The position need not be reset, because the layout sets it.
    public override void ResetWidget(SceneObject template) => OnTappedCallback = OnRest = null;

    protected override void Build()
    {
        TooltipAnchor = SceneObject;
        FillerBar = At(Shape.New<Image>("Filler", "link", this), Align.MiddleRight, 16, 0, 20, 8);
        (UpcomingWaveContainer, UpcomingWaveImage) = Kind("Upcoming", "plate", "");
        (OpenWaveContainer, OpenWaveImage) = Kind("Open", "plate.gold", "");
        // The open wave gets a frame, even if the mode has its own pictures for waves.
        Shape.New<Image>("Now", "plate.outline", OpenWaveImage).Stretch().RaycastTarget = false;
        (ClearedWaveContainer, ClearedWaveImage) = Kind("Cleared", "plate", "check");
        (CurrentTurnContainer, CurrentTurnImage) = Kind("Turn", "plate.gold", "dot");
        (FutureTurnContainer, FutureTurnImage) = Kind("Future", "plate", "dot");
        TurnCounterText = Shape.New<TextLabel>("Counter", "heading.center", this).Stretch();
        (TurnCounterText.OutlineColor, TurnCounterText.OutlineWidth, TurnCounterText.RaycastTarget) = (Theme.Color("ink"), 3, false);
        SceneObject.Add<Button>().Clicked.Add(HandleOnTapped);
        // The callbacks are read when the pointer rests, not when the cell is built, so later
        // changes to them count. OnRest gets its turn only while there is no tap callback.
        this.TellAtRest(() => (OnTappedCallback ?? OnRest)?.Invoke(TooltipAnchor));

        (SceneObject, Image) Kind(string name, string style, string sign)
        {
            var plate = Shape.New<Image>(name, style, this).Stretch();
            // The button sits on the cell itself, so the active plate has to catch the pointer for
            // it. The sign, the counter and the frame ignore the pointer so that they don't get in
            // between.
            plate.RaycastTarget = true;
            if (sign != "") Sign(sign, sign == "check" ? "green" : "muted", plate, sign == "check" ? Align.LowerRight : Align.MiddleCenter, 0, 0, 42).RaycastTarget = false;
            return (plate.SceneObject, plate);
        }
    }

    private void ShowWave(Image image, Sprite? sprite, bool upcomingWave = false, bool openWave = false, bool clearedWave = false)
    {
        ToggleEverything(upcomingWave, openWave, clearedWave, false, false, true);
        SetPreferredSquareSize(WaveSize);
        // Without a sprite the image keeps the one it has at this moment.
        image.Sprite = sprite ?? image.Sprite;
    }

    private void ShowTurn(Image image, Sprite? sprite, bool isCurrent)
    {
        // The two turn plates get opposite values, so exactly one of them is active. The counter
        // is switched off, as it belongs to waves.
        ToggleEverything(false, false, false, isCurrent, !isCurrent, false);
        SetPreferredSquareSize(TurnSize);
        image.Sprite = sprite ?? image.Sprite;
    }
}
