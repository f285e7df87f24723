/*
 * Describes the content of a tooltip as plain data, without creating anything on the screen. A
 * DynamicTooltipDefinition keeps the rows in order, and its Add methods return the definition
 * itself so that calls can be chained. Each row type holds the values for one kind of widget, and
 * DynamicTooltip picks that widget by the row's type. Texts are mostly given as callbacks that
 * write into a label, so they are worked out when the tooltip is shown and not when the row is
 * created.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Callbacks that fill the labels of a tooltip, one for each form. They are called once for each visible text and always fill all labels.
public delegate void ShowTitleCallback(Localize title);
public delegate void ShowDescriptionCallback(Localize description);
public delegate void ShowTitleInfoCallback(Localize title, Localize info);
public delegate void ShowTitleDescriptionCallback(Localize title, Localize description);
public delegate void ShowTitleDescriptionTextCallback(Localize title, Localize description, Localize text);
public delegate void ShowTitleDescriptionTextInfoCallback(Localize title, Localize description, Localize text, Localize info);
public delegate void ShowTitleDescriptionInfoCallback(Localize title, Localize description, Localize info);
public delegate void ShowTitleDescriptionInfoInTopAndBottomCallback(Localize title, Localize description, Localize infoTop, Localize infoBottom);
public delegate void ShowDoubleTitleDescriptionCallback(Localize title1, Localize description1, Localize title2, Localize description2);

/// <summary>A row of a tooltip. Its callbacks run each time it is shown.</summary>
public interface IDynamicTooltipComponent;

/// <summary>
/// The old-text flag changes only the colour: the widget writes such a title muted.
/// </summary>
public sealed class DynamicTooltipTitle(Action<Localize> localize, bool useOldText = false) : IDynamicTooltipComponent
{
    public readonly Action<Localize> Localize = localize;
    public readonly bool UseOldText = useOldText;

    /// <summary>
    /// Wraps the term in a callback that sets it on the label, so that the widget has to deal with
    /// callbacks only.
    /// </summary>
    public DynamicTooltipTitle(string term, bool useOldText = false) : this(label => label.Term = term, useOldText) { }
}

/// <summary>
/// Drawn by the same widget as a title, but in the style for numbers and in gold, or muted for old
/// text.
/// </summary>
public sealed class DynamicTooltipSubtitle(Action<Localize> localize, bool useOldText) : IDynamicTooltipComponent
{
    public readonly Action<Localize> Localize = localize;
    public readonly bool UseOldText = useOldText;
}

/// <summary>
/// Left open for derivation, as the variant with a check mark builds on it. Code that tests for
/// this type also matches that variant.
/// </summary>
public class DynamicTooltipDescription(Action<Localize> localize, int? fontSizeOverride = null) : IDynamicTooltipComponent
{
    public readonly Action<Localize> Localize = localize;

    /// <summary>The font size in canvas units. With it the text does not shrink to fit its place. Null for the usual size.</summary>
    public readonly int? FontSizeOverride = fontSizeOverride;

    public DynamicTooltipDescription(string term, int? fontSizeOverride = null) : this(label => label.Term = term, fontSizeOverride) { }
}

/// <summary>A text with a mark that tells whether something is done.</summary>
public sealed class DynamicTooltipDescriptionWithCheckboxRight(Action<Localize> localize) : DynamicTooltipDescription(localize);

/// <summary>
/// The edges are expected as shares from 0 to 1 with X not above Y. For example, (0.25, 0.75)
/// leaves a quarter of the row free on both sides and gives the text the half between them.
/// </summary>
public sealed class DynamicTooltipInfo(Action<Localize> localize, bool showBackground, Vector2 anchorWidthAdjustment, Color? textColor) : IDynamicTooltipComponent
{
    public readonly Action<Localize> Localize = localize;
    public readonly bool ShowBackground = showBackground;

    /// <summary>The left and right edge of the text, as shares of the row's width.</summary>
    public readonly Vector2 AnchorWidthAdjustment = anchorWidthAdjustment;
    /// <summary>
    /// Null stands for the usual muted colour, which the widget sets.
    /// </summary>
    public readonly Color? TextColor = textColor;

    /// <summary>
    /// Lets the text use the full width, from share 0 to share 1.
    /// </summary>
    public DynamicTooltipInfo(Action<Localize> localize, bool showBackground = false, Color? textColor = null) : this(localize, showBackground, new(0, 1), textColor) { }
    public DynamicTooltipInfo(string term, bool showBackground = false, Color? textColor = null) : this(label => label.Term = term, showBackground, textColor) { }
}

/// <summary>A row with two texts side by side.</summary>
public sealed class DynamicTooltipDoubleTextInfo(
    Action<Localize> localize1, Action<Localize> localize2, Vector2? anchorWidthAdjustment = null, DynamicTooltipDoubleTextInfo.Style style2 = DynamicTooltipDoubleTextInfo.Style.White)
    : IDynamicTooltipComponent
{
    /// <summary>
    /// Colour of the second text. The first one has a fixed colour.
    /// </summary>
    public enum Style { White = 0, Green = 1 }

    public readonly Action<Localize> Localize1 = localize1, Localize2 = localize2;
    /// <summary>
    /// Applies to the first text only. Without a value that text gets the whole share, from 0 to 1.
    /// </summary>
    public readonly Vector2 AnchorWidthAdjustment = anchorWidthAdjustment ?? new(0, 1);
    public readonly Style Style2 = style2;
}

/// <summary>
/// If show2 is false, the second tag is hidden and its callback does not run, so the callback may
/// depend on data that exists only when the tag is shown.
/// </summary>
public sealed class DynamicTooltipInfoWithTwoTags(Action<Localize> localize1, Action<Localize> localize2, bool show2) : IDynamicTooltipComponent
{
    public readonly Action<Localize> Localize1 = localize1, Localize2 = localize2;
    public readonly bool Show2 = show2;
}

/// <summary>
/// Each callback becomes a line of its own, in the order of the list and in the look of a plain
/// info row.
/// </summary>
public sealed class DynamicTooltipInfoList(List<Action<Localize>> localizeList) : IDynamicTooltipComponent
{
    /// <summary>
    /// The caller's list itself and not a copy. Changes made to it later appear the next time the
    /// row is shown.
    /// </summary>
    public readonly List<Action<Localize>> LocalizeList = localizeList;
}

public sealed class DynamicTooltipSeparator(DynamicTooltipSeparator.Style style) : IDynamicTooltipComponent
{
    /// <summary>An invisible separator has the same height as a line.</summary>
    public enum Style { Classic = 0, Invisible = 1 }

    public readonly Style style = style;
}

/// <summary>
/// A null callback for the middle hides the middle text. The background also brings the inner
/// padding with it.
/// </summary>
public sealed class DynamicTooltipLeftMiddleRight(Action<Localize> left, Action<Localize> middle, Action<Localize> right, bool showBackground) : IDynamicTooltipComponent
{
    public readonly bool ShowBackground = showBackground;
    public readonly Action<Localize> Left = left, Middle = middle, Right = right;
}

/// <summary>A collected amount beside the greatest possible one.</summary>
public sealed class DynamicTooltipAccumulatedMaximum(
    Action<Localize> accumulatedTitle, Action<Localize> accumulatedAmount, Action<Localize> maximumTitle, Action<Localize> maximumAmount) : IDynamicTooltipComponent
{
    public readonly Action<Localize> AccumulatedTitle = accumulatedTitle, AccumulatedAmount = accumulatedAmount, MaximumTitle = maximumTitle, MaximumAmount = maximumAmount;
}

/// <summary>
/// The constructor says text where the fields say title: textRight ends up in TitleRight, and the
/// two text alignments in the title alignments.
/// </summary>
public sealed class DynamicTooltipTitleLeftAndRight(
    Action<Localize> titleLeft, Action<Localize> textRight, Align textLeftAlignment, Align textRightAlignment, DynamicTooltipTitleLeftAndRight.ComponentVariant variant)
    : IDynamicTooltipComponent
{
    /// <summary>The style of the texts. Content is written larger.</summary>
    public enum ComponentVariant { Text = 0, Content = 1 }

    public readonly Action<Localize> TitleLeft = titleLeft, TitleRight = textRight;
    public readonly Align TitleLeftAlignment = textLeftAlignment, TitleRightAlignment = textRightAlignment;
    public readonly ComponentVariant Variant = variant;
}

/// <summary>
/// One portrait for each entry, in the order of the list. The widget puts six in a line and starts
/// to scroll from the 25th unit on.
/// </summary>
public sealed class DynamicTooltipUnitGrid(List<DynamicTooltipUnitGrid.UnitData> unitList) : IDynamicTooltipComponent
{
    /// <summary>
    /// The defaults describe a living unit that may be used freely. Dead and greyed-out units both
    /// lose their colours, but only greyed-out ones become half transparent too. Without Health no
    /// bar is shown.
    /// </summary>
    public readonly record struct UnitData(string UnitId, bool IsAlive = true, bool IsGreyedOut = false, bool IsMustDeploy = false, (int Remaining, int Maximum)? Health = null)
    {
        /// <summary>
        /// Replaces the generated text, which would list all the properties, by the id alone.
        /// </summary>
        public override string ToString() => $"UnitData({UnitId})";
    }

    public readonly List<UnitData> UnitList = unitList;

    /// <summary>
    /// Takes just the ids, so the units appear alive and without a health bar whatever state the
    /// models are in. The sequence is read here at once and not again when the tooltip is shown.
    /// </summary>
    public DynamicTooltipUnitGrid(IEnumerable<IUnitModel> units) : this([.. units.Select(unit => new UnitData(unit.Id))]) { }
}

/// <summary>
/// Abstract because a list of names does not tell whether the factions are allowed or barred. The
/// derived type carries that information.
/// </summary>
public abstract class DynamicTooltipFactions(List<string> factions) : IDynamicTooltipComponent
{
    public readonly List<string> Factions = factions;
}

/// <summary>
/// Adds no data. The widget tests for this very type to choose the heading and its colour, and
/// treats another derived type as disallowed.
/// </summary>
public sealed class DynamicTooltipAllowedFactions(List<string> factions) : DynamicTooltipFactions(factions);
public sealed class DynamicTooltipDisallowedFactions(List<string> factions) : DynamicTooltipFactions(factions);

/// <summary>
/// The widget takes a null list as an empty one and then shows no rewards.
/// </summary>
public sealed class DynamicTooltipPossibleRewards(List<PossibleReward> possibleRewards) : IDynamicTooltipComponent
{
    public readonly List<PossibleReward> PossibleRewards = possibleRewards;
}

public sealed class DynamicTooltipStat(StatData stat) : IDynamicTooltipComponent
{
    /// <summary>
    /// Shown with the value as it is. The widget works out from the type whether it is a separate
    /// chance.
    /// </summary>
    public readonly StatData Stat = stat;
}

/// <summary>Names the statistic that an upgrade raises.</summary>
public sealed class DynamicTooltipUpgradeStat(ItemStat stat) : IDynamicTooltipComponent
{
    public readonly ItemStat Stat = stat;
}

/// <summary>The statistics of a unit.</summary>
public sealed class DynamicTooltipUnitStats(UnitStats stats, ICollection<UnitTrait> traits) : IDynamicTooltipComponent
{
    public readonly UnitStats Stats = stats;
    public readonly ICollection<UnitTrait> Traits = traits;
}

/// <summary>The name of an ability. If its configuration is given, a tap on the name shows the description.</summary>
public sealed class DynamicTooltipAbility(AbilityType ability, StatefulAbilityConfiguration? currentAbilityConfig) : IDynamicTooltipComponent
{
    public readonly AbilityType Ability = ability;
    /// <summary>
    /// Passed on to the links of the label. Null leaves the name as plain text without a link.
    /// </summary>
    public readonly StatefulAbilityConfiguration? CurrentAbilityConfig = currentAbilityConfig;
}

/// <summary>The name of a trait. A tap on it shows the description.</summary>
public sealed class DynamicTooltipTrait(UnitTrait trait) : IDynamicTooltipComponent
{
    public readonly UnitTrait Trait = trait;
}

/// <param name="localize">Writes the name of the objective.</param>
public sealed class DynamicTooltipLegendaryEventObjective(Action<Localize> localize, LegendaryEventObjective legendaryEventObjective) : IDynamicTooltipComponent
{
    public readonly Action<Localize> Localize = localize;
    public readonly LegendaryEventObjective LegendaryEventObjective = legendaryEventObjective;
}

/// <summary>A property of a unit with its icon.</summary>
public sealed class DynamicTooltipSign((Sprite? Sprite, Color Color) sign, string term) : IDynamicTooltipComponent
{
    /// <summary>
    /// Both parts replace the icon and the colour that the widget was built with. The colour is
    /// applied even if there is no sprite.
    /// </summary>
    public readonly (Sprite? Sprite, Color Color) Sign = sign;
    public readonly string Term = term;
}

/// <summary>A wave with its time, its enemies and its reward.</summary>
public sealed class DynamicTooltipWave(WaveState wave) : IDynamicTooltipComponent
{
    public readonly WaveState Wave = wave;
}

/// <summary>
/// Only the two campaign modes have medals to show. In another mode the whole row is hidden, so
/// callers can add it without testing the mode first.
/// </summary>
public sealed class DynamicTooltipMedal(Medal medal, GameMode gameMode) : IDynamicTooltipComponent
{
    public readonly Medal Medal = medal;
    public readonly GameMode GameMode = gameMode;
}

/// <summary>
/// A statistic together with its number, compared by value.
/// </summary>
public readonly record struct StatData(ItemStat StatType, int Value);

/// <summary>The rows of a tooltip from top to bottom.</summary>
public sealed class DynamicTooltipDefinition
{
    /// <summary>
    /// Owned by the definition, as both constructors copy what they are given.
    /// </summary>
    private readonly List<IDynamicTooltipComponent> _components;

    /// <summary>
    /// Copies the list, so that rows added here do not turn up in the caller's list or the other
    /// way round. The row objects themselves are shared.
    /// </summary>
    public DynamicTooltipDefinition(List<IDynamicTooltipComponent> components) => _components = [.. components];
    /// <summary>
    /// Called without arguments it gives an empty definition, to be filled by the Add methods.
    /// </summary>
    public DynamicTooltipDefinition(params IDynamicTooltipComponent[] components) => _components = [.. components];

    /// <summary>
    /// The list itself and not a copy, so a change to it changes the definition.
    /// </summary>
    public List<IDynamicTooltipComponent> Components => _components;
    /// <summary>
    /// Counts rows of any kind. A definition that holds nothing but a separator is not empty.
    /// </summary>
    public bool IsEmpty => _components.Count == 0;

    /// <summary>
    /// Changes this definition and returns the same one for chaining. A tooltip that is already
    /// visible does not follow, since it reads the rows only when it is shown.
    /// </summary>
    public DynamicTooltipDefinition Add(IDynamicTooltipComponent component)
    {
        _components.Add(component);
        return this;
    }

    public DynamicTooltipDefinition AddSeparator() => Add(new DynamicTooltipSeparator(DynamicTooltipSeparator.Style.Classic));
    /// <summary>
    /// Leaves as much room as a separator line takes, but draws nothing.
    /// </summary>
    public DynamicTooltipDefinition AddSpace() => Add(new DynamicTooltipSeparator(DynamicTooltipSeparator.Style.Invisible));
    public DynamicTooltipDefinition AddTitle(Action<Localize> localize, bool useOldText = false) => Add(new DynamicTooltipTitle(localize, useOldText));
    public DynamicTooltipDefinition AddTitle(string term, bool useOldText = false) => Add(new DynamicTooltipTitle(term, useOldText));
    /// <summary>
    /// The default for old text is given here, because the subtitle's constructor has none.
    /// </summary>
    public DynamicTooltipDefinition AddSubtitle(Action<Localize> localize, bool useOldText = false) => Add(new DynamicTooltipSubtitle(localize, useOldText));
    public DynamicTooltipDefinition AddDescription(Action<Localize> localize) => Add(new DynamicTooltipDescription(localize));
    /// <summary>
    /// Uses the full width. A row with other edges has to be created directly and passed to Add.
    /// </summary>
    public DynamicTooltipDefinition AddInfo(Action<Localize> localize, bool withBackground = false, Color? textColor = null) => Add(new DynamicTooltipInfo(localize, withBackground, textColor));
    public DynamicTooltipDefinition AddInfo(string term, bool withBackground = false, Color? textColor = null) => Add(new DynamicTooltipInfo(term, withBackground, textColor));
}
