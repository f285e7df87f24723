using Art;
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Base class for the results of a ranking: some numbers, and a chest that the player has to claim.</summary>
public abstract class ARankingPrizePopup : PanelPopup
{
    private const float ChestSize = 210;

    private Image _chest = null!;
    private TextLabel _chestName = null!, _chestTier = null!;
    private Action _take = null!;

    /// <summary>The chest with its light. Hidden when there is none.</summary>
    protected SceneObject Prize { get; private set; } = null!;

    protected override bool HasCloseButton => false;

    /// <summary>A tap beside the popup does not close it, as the result is shown nowhere else.</summary>
    protected override bool ClosesBesidePanel => false;

    /// <summary>The back button claims the chest, but not right after the popup has appeared.</summary>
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

    /// <summary>Adds a number above its name. A tap explains it.</summary>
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

    /// <param name="chestTier">The tier of the chest, counted from 0; null when it is not shown.</param>
    protected void ShowChest(string? chestType, string? chestNameLocalizationTerm, int? chestTier = null)
    {
        _chest.ShowChestImage(chestType);
        _chestName.Say(KalnLocalization.Ui.ChestScreen_ChestName, chestNameLocalizationTerm ?? "");
        _chestTier.SceneObject.SetActive(chestTier != null);
        if (chestTier is { } tier) _chestTier.Say(KalnLocalization.Ui.ChestScreen_ChestTier, tier);
    }

    /// <summary>Opens the popup, in which the chest appears last.</summary>
    protected void Open()
    {
        AnimateShow();
        _chest.Pop(0.7f);
    }
}
