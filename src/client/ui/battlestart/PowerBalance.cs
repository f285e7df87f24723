using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the power of both sides and the resulting chance to win.</summary>
public sealed class PowerBalance : Behaviour
{
    private const float Width = 952, Height = 128;

    /// <summary>The backgrounds of the verdict, by difficulty.</summary>
    public static IReadOnlyList<string> Plates { get; } = ["plate.uncommon", "plate.even", "plate.enemy", "plate.enemy"];

    private TextLabel _own = null!, _enemy = null!, _verdict = null!, _why = null!;
    private Image _plate = null!;

    /// <param name="onTap">Called with the tapped power. The verdict shows its own explanation.</param>
    public static PowerBalance Create(EngineObject parent, Action<SceneObject> onTap)
    {
        var panel = Panel("pill.low", parent, Align.UpperCenter, 0, 0, Width, Height).Flow();
        var it = panel.SceneObject.Add<PowerBalance>();
        Text("UI/PowerBalance_Own", "caption", panel, Align.UpperLeft, 30, -16, 320, 34);
        it._own = Text("", "title", panel, Align.LowerLeft, 28, 14, 320, 64).In("own+45");
        Text("UI/PowerBalance_Enemies", "caption", panel, Align.UpperRight, -30, -16, 320, 34, Align.MiddleRight);
        it._enemy = Text("", "title", panel, Align.LowerRight, -28, 14, 320, 64, Align.MiddleRight).In("enemy+30");
        it._plate = Panel("plate.even", panel, Align.MiddleCenter, 0, 0, 210, 182);
        it._verdict = Text("", "title.center", it._plate, Align.MiddleCenter, 0, 2, 148, 64, Align.MiddleCenter);
        (it._verdict.MinSize, it._verdict.MaxSize) = (26, 56);
        it._why = Text("", "caption.center", parent).In("muted+30");
        panel.Tell(() => onTap(panel.SceneObject));
        it._plate.Explain(KalnLocalization.Tooltips.BattlePreviewPopup_Difficulty, ArrowPosition.Up);
        panel.SceneObject.Add<TutorialElementButton>().TypeId = TutorialType.BppDifficulty;
        return it;
    }

    /// <summary>The empty place of the enemies' machine of war.</summary>
    public static Image CreateNoMachine(EngineObject parent, float width, float height)
    {
        var place = Shape.New<Image>("NoMachine", "well", parent).Size(width, height);
        Sign("truck", "muted", place, Align.MiddleCenter, 0, 0, width * 0.5f);
        return place.Explain(KalnLocalization.Tooltips.NoMachineOfWar);
    }

    /// <param name="difficulty">From 0 to 3.</param>
    /// <param name="units">Computes the difficulty that would follow from the two powers alone.</param>
    public void Show(int own, int enemy, int difficulty, IUnitProgression units)
    {
        var more = difficulty - units.GetDifficultyIndexForPower(enemy, own);
        _why.SceneObject.SetActive(more != 0);
        _why.Say(more > 0 ? "UI/PowerBalance_FightBetter" : "UI/PowerBalance_FightWorse");
        (_own.Text, _enemy.Text) = (Numbers.Write(own), Numbers.Write(enemy));
        _plate.Style(Plates[Math.Clamp(difficulty, 0, Plates.Count - 1)]);
        _verdict.Say(KalnLocalization.Ui.BattlePreviewPopup_DifficultyDescription, difficulty);
    }
}
