/*
 * Offers one enhancement with a stack count and a toggle for each of five unit slots. OnCreated
 * builds the controls, Init fills them, and SandboxContainer sends the names of the first player's
 * picks through UpdateUnitNames. GetSelectedAbility then turns the state of the controls back into
 * an ability type.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Chooses an ability that enhances some of the first player's units.</summary>
public sealed class SandboxEnhancementDropdown : Behaviour
{
    /// <summary>
    /// Init cuts this from the shown names and GetSelectedAbility puts it back for parsing:
    /// EnhancementX is listed as X. Both places must use the same prefix.
    /// </summary>
    private const string AbilityIdPrefix = "Enhancement";
    /// <summary>
    /// Has to equal SandboxContainer.HotseatMaxUnitsPerPlayer, since names and toggles are matched
    /// by position.
    /// </summary>
    private const int Slots = 5;

    public Dropdown Dropdown = null!;
    public InputField Stack = null!;
    public readonly List<Toggle> UnitSelection = [];
    public readonly List<TextLabel> UnitSelectionNameDisplays = [];
    private int _currentStack = 1;

    public void Init()
    {
        Dropdown.Options.Clear();
        Dropdown.Options.AddRange(StaticBattleRules.TriggeredAbility.GetEnhancementAbilityTypes().Select(type => type.ToString().Replace(AbilityIdPrefix, "")).Prepend("None").Distinct());
        Dropdown.SetSilently(0);
        // The stack outlives a new Init, while the ability returns to None.
        Stack.SetSilently(_currentStack.ToString());
    }

    public void HandleStackChanged(string text)
    {
        // "0" and "-4" become 1, and a text that is no number leaves the last value. The field is
        // then rewritten to show what counts.
        if (int.TryParse(text, out var stack)) _currentStack = Math.Max(1, stack);
        Stack.SetSilently(_currentStack.ToString());
    }

    public void UpdateUnitNames(List<string> names)
    {
        foreach (var (label, name) in UnitSelectionNameDisplays.Zip(names)) label.Text = name;
    }

    /// <summary>Returns the ability, whether it works for each of the units, and how many times it is applied.</summary>
    public (TriggeredAbilityType Type, bool[] Slots, int Stack) GetSelectedAbility() =>
        Dropdown.Index > 0 && Enum.TryParse(AbilityIdPrefix + Dropdown.Options[Dropdown.Index], out TriggeredAbilityType type) && type != TriggeredAbilityType.None
            ? (type, [.. UnitSelection.Select(toggle => toggle.On)], _currentStack) : (TriggeredAbilityType.None, new bool[Slots], 1);

    protected override void OnCreated()
    {
        Dropdown = SandboxLayout.Dropdown("Enhancement", this, Align.UpperLeft, 0, 0, 640);
        Text("times", "caption", this, Align.UpperRight, -150, 0, 90, SandboxLayout.Line, Align.MiddleRight);
        Stack = SandboxLayout.Input("Stack", this, Align.UpperRight, 0, 0, 130);
        Stack.Ended.Add(HandleStackChanged);
        for (var i = 0; i < Slots; i++)
        {
            // Slots are 204 apart, so the third toggle sits at 408 and its name at 468.
            UnitSelection.Add(At(Shape.New<Toggle>($"Unit{i}", "", this), Align.UpperLeft, i * 204, -SandboxLayout.Line - 12, 52, 52));
            var name = Text("-", "caption", this, Align.UpperLeft, i * 204 + 60, -SandboxLayout.Line - 12, 138, 52);
            (name.MinSize, name.MaxSize) = (14, name.FontSize);
            UnitSelectionNameDisplays.Add(name);
        }
    }
}
