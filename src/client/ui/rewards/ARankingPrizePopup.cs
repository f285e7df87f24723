using Art;
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tells what a place in a ranking has brought: some numbers, and a chest before its light. The player has to take it.</summary>
public abstract class ARankingPrizePopup : PanelPopup
{
    private const float ChestSize = 210;

    private Image _chest = null!;
    private TextLabel _chestName = null!, _chestTier = null!;
    private Action _take = null!;

    /// <summary>Nothing where there is no chest.</summary>
    protected SceneObject Prize { get; private set; } = null!;

    protected override bool HasCloseButton => false;

    /// <summary>What it tells stands nowhere else, so a stray tap must not take it away.</summary>
    protected override bool ClosesBesidePanel => false;

    /// <summary>What was won wants to be taken, but not by a tap that was meant for what lay here before.</summary>
    public sealed override void HandleOnBackButtonPressed()
    {
        if (!HasJustOpened) _take();
    }

    protected Button BuildTake(Action take)
    {
        _take = take;
        return Act(KalnLocalization.Ui.PvP_EndOfSeasonPopup_OpenButton_Label, "button.primary", Body, HandleOnBackButtonPressed).Main().Breathe(0.012f);
    }

    protected static HorizontalLayout NumberRow(EngineObject parent)
    {
        var facts = Row(parent, 12, "line");
        (facts.Padding, facts.ExpandWidth) = (new(16, 16, 16, 16), true);
        return facts;
    }

    /// <summary>A number above its name, which a tap explains.</summary>
    protected TextLabel Number(EngineObject numbers, string term)
    {
        var value = Number(numbers, $"{term}_Title", out _);
        var fact = (Component)value.Transform.Parent!;
        fact.Tell(() => TooltipManager?.ShowTitleDescription(fact.SceneObject, ArrowPosition.Down, (title, text) =>
        {
            title.Show($"{term}_Title");
            text.Show($"{term}_Description");
        }));
        return value;
    }

    protected static TextLabel Number(EngineObject numbers, string name, out TextLabel label)
    {
        var fact = Stack(numbers, 2).Grow();
        var value = Text("", "title.center", fact);
        label = Text(name, "caption.center", fact);
        return value;
    }

    protected void BuildChest(EngineObject parent)
    {
        var prize = Stack(parent, 6);
        Prize = prize.SceneObject;
        var place = Shape.New<RectTransform>("Chest", "", prize).Size(0, ChestSize);
        Light("gold/45", place, Align.MiddleCenter, 0, 0, ChestSize * 2, ChestSize * 2);
        _chest = Picture(null, place, Align.MiddleCenter, 0, 0, ChestSize, ChestSize);
        _chestName = Text("", "heading.center", prize);
        _chestTier = Text("", "caption.center", prize);
    }

    /// <param name="chestTier">Counted from 0. None is not told.</param>
    protected void ShowChest(string? chestType, string? chestNameLocalizationTerm, int? chestTier = null)
    {
        _chest.ShowChestImage(chestType);
        _chestName.Say(KalnLocalization.Ui.ChestScreen_ChestName, chestNameLocalizationTerm ?? "");
        _chestTier.SceneObject.SetActive(chestTier != null);
        if (chestTier is { } tier) _chestTier.Say(KalnLocalization.Ui.ChestScreen_ChestTier, tier);
    }

    /// <summary>The chest comes last.</summary>
    protected void Open()
    {
        AnimateShow();
        _chest.Pop(0.7f);
    }
}
