/*
 * Holds the numbers of a battle entity that effects can change, and works out the value that
 * counts at the moment. Each stat has a base value, a ValueModification with a running sum of what
 * the sources add, and a ValueOverride whose newest entry replaces the base. StatComponent applies
 * them to the value itself, FillUpStatComponent to the maximum of a drained amount, and
 * MultiValueStatComponent adds separate values per source. ApplyModifier turns a StatModifier into
 * the matching call. The two structs hold dictionaries, so they must be duplicated with Copy, not
 * by assignment.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>The amount that one source adds to a stat.</summary>
public abstract class StatModification
{
    /// <summary>
    /// ValueModification keeps a sum of these values, so whoever changes one must carry the
    /// difference into that sum.
    /// </summary>
    public int Value { get; protected set; }

    /// <summary>
    /// The amount is in the subclass's own unit: points for AdditionalModifier, percentage points
    /// for MultiplyModifier.
    /// </summary>
    public abstract void IncreaseModifier(int amount);

    /// <summary>
    /// A shallow clone is enough because the subclasses hold nothing but integers.
    /// </summary>
    public StatModification Copy() => (StatModification)MemberwiseClone();
}

/// <summary>
/// A fixed number of points, which stays the same when the stat's base value changes.
/// </summary>
public sealed class AdditionalModifier : StatModification
{
    public AdditionalModifier(int value) => Value = value;

    public override void IncreaseModifier(int amount) => Value += amount;
}

/// <summary>A percentage of the stat's base value.</summary>
public sealed class MultiplyModifier : StatModification
{
    /// <summary>
    /// In percent of the base value: 50 on a base of 30 adds 15, and -50 takes 15 away.
    /// </summary>
    public int Multiplier { get; private set; }
    /// <summary>
    /// Remembered so that a later increase of the percentage can be calculated without asking the
    /// stat for its base.
    /// </summary>
    public int InitialValue { get; private set; }

    public MultiplyModifier(int multiplier, int initialValue)
    {
        Multiplier = multiplier;
        UpdateInitialValue(initialValue);
    }

    /// <summary>
    /// Calculates anew from the total percentage instead of adding rounded parts. On a base of 13,
    /// 10 percent gives 1; another 10 percent makes 20 percent, which is 2.6 and rounds to 3, not 1
    /// + 1.
    /// </summary>
    public override void IncreaseModifier(int amount)
    {
        Multiplier += amount;
        UpdateInitialValue(InitialValue);
    }

    public void UpdateInitialValue(int initialValue)
    {
        InitialValue = initialValue;
        // The cast before the division matters: as integers, 20 / 100 would be 0 and the
        // modification would vanish.
        Value = (int)Fix64.Round((Fix64)initialValue * ((Fix64)Multiplier / 100));
    }
}

/// <summary>The modifications of a stat, at most one for each source, and their sum.</summary>
public struct ValueModification
{
    /// <summary>
    /// Null until something is added. Assigning the struct copies only this reference, so both
    /// structs would then change the same dictionary.
    /// </summary>
    private OrderedDictionary<EntityId, StatModification>? _modifications;

    /// <summary>The sum of all modifications.</summary>
    public int ModificationValue { get; private set; }

    /// <summary>
    /// Reading this creates the dictionary if there is none, which is why the readonly methods use
    /// the field with a null check.
    /// </summary>
    public OrderedDictionary<EntityId, StatModification> Modifications => _modifications ??= [];

    /// <summary>Adds to the modification of the source. An existing modification stays a number or a percentage, whatever <paramref name="isMultiplier"/> says.</summary>
    public void Modify(EntityId source, int amount, bool isMultiplier, int initialValue)
    {
        if (amount == 0) return;
        if (Modifications.TryGetValue(source, out var modification))
        {
            // IncreaseModifier changes the object in place, so the old value has to be kept first
            // to find the difference. With 5 stored and an amount of -5, the entry is removed and
            // the sum falls by 5.
            var before = modification.Value;
            modification.IncreaseModifier(amount);
            if (modification.Value == 0) Modifications.Remove(source);
            ModificationValue += modification.Value - before;
            return;
        }
        modification = isMultiplier ? new MultiplyModifier(amount, initialValue) : new AdditionalModifier(amount);
        Modifications.Add(source, modification);
        ModificationValue += modification.Value;
    }

    /// <summary>
    /// Takes back everything the source has added up to now, later increases included. A source
    /// without a modification changes nothing.
    /// </summary>
    public void ReverseModification(EntityId source)
    {
        if (_modifications != null && _modifications.Remove(source, out var modification))
            ModificationValue -= modification.Value;
    }

    public readonly int GetModificationFromEntity(EntityId source) =>
        _modifications != null && _modifications.TryGetValue(source, out var modification) ? modification.Value : 0;

    /// <summary>
    /// Must follow each change of the stat's base value, or percentages stay at the old base. When
    /// the base goes from 100 to 200, a modification of 10 percent grows from 10 to 20 and the sum
    /// rises by 10. Fixed numbers are skipped.
    /// </summary>
    public void UpdateInitialValue(int initialValue)
    {
        if (_modifications == null) return;
        foreach (var (_, modification) in _modifications)
        {
            if (modification is not MultiplyModifier multiplier) continue;
            var before = multiplier.Value;
            multiplier.UpdateInitialValue(initialValue);
            ModificationValue += multiplier.Value - before;
        }
    }

    public void Reset()
    {
        ModificationValue = 0;
        _modifications?.Clear();
    }

    public readonly ValueModification Copy()
    {
        var copy = this;
        // The copy still points to the dictionary of this struct here. Without the null, the loop
        // would add to the very dictionary that it is reading.
        copy._modifications = null;
        if (_modifications is { Count: > 0 })
            foreach (var (source, modification) in _modifications)
                copy.Modifications.Add(source, modification.Copy());
        return copy;
    }
}

/// <summary>A value that replaces a stat's own.</summary>
/// <param name="IsModifiable">Whether modifications are added to the value.</param>
/// <param name="EntityId">The source of the override.</param>
public readonly record struct StatOverride(int Value, bool IsModifiable, EntityId? EntityId);

/// <summary>Values that replace a stat's own, at most one for each source. The override of the newest source counts.</summary>
public struct ValueOverride
{
    private OrderedDictionary<EntityId, StatOverride>? _overrides;
    /// <summary>
    /// The sources in the order in which they first set an override; the last one counts. It must
    /// hold the same ids as the dictionary, so both are always changed together.
    /// </summary>
    private List<EntityId>? _overridePriorities;

    /// <summary>
    /// A stored result, refreshed by UpdateCurrentOverride. A change made directly through
    /// Overrides does not reach it.
    /// </summary>
    public StatOverride? CurrentOverride { get; private set; }

    public OrderedDictionary<EntityId, StatOverride> Overrides => _overrides ??= [];
    public readonly int? OverrideValue => CurrentOverride?.Value;
    public readonly bool? IsModifiable => CurrentOverride?.IsModifiable;

    /// <summary>Sets the override of the source. A source that had one already keeps its priority.</summary>
    public void SetOverride(EntityId source, int value, bool isModifiable)
    {
        // Has to be checked before the next line stores the key. If A, then B, then A again set an
        // override, B still counts, and A's new value shows only once B is removed.
        if (!Overrides.ContainsKey(source)) (_overridePriorities ??= []).Add(source);
        Overrides[source] = new(value, isModifiable, source);
        UpdateCurrentOverride();
    }

    /// <summary>
    /// If the newest source is removed, the one before it takes over. Removing an older source
    /// leaves the current override as it was.
    /// </summary>
    public void RemoveOverride(EntityId source)
    {
        _overrides?.Remove(source);
        _overridePriorities?.Remove(source);
        UpdateCurrentOverride();
    }

    /// <summary>
    /// Null means that there is no override, so callers can fall back to the base value. With a
    /// modification of 3, an override of 5 gives 8 if it is modifiable and 5 if not.
    /// </summary>
    public readonly int? GetOverrideValueWithModification(int modification) =>
        CurrentOverride is not { } current ? null : current.IsModifiable ? current.Value + modification : current.Value;

    /// <summary>
    /// With a source this returns that source's own override, even while a newer one hides it.
    /// </summary>
    public readonly StatOverride? GetOverride(EntityId? source = null) =>
        source is { } id ? GetOverrideFromEntity(id) : CurrentOverride;

    public readonly StatOverride? GetOverrideFromEntity(EntityId source) =>
        _overrides != null && _overrides.TryGetValue(source, out var found) ? found : null;

    public void Reset()
    {
        CurrentOverride = null;
        _overrides?.Clear();
        // A stale id at the end of the list would hide every later override.
        _overridePriorities?.Clear();
    }

    public readonly ValueOverride Copy()
    {
        var copy = this;
        // The entries are immutable values, so new collections are enough and no entry needs a
        // copy of its own.
        copy._overrides = _overrides is { Count: > 0 } ? new(_overrides) : null;
        copy._overridePriorities = _overridePriorities is { Count: > 0 } ? [.. _overridePriorities] : null;
        return copy;
    }

    private void UpdateCurrentOverride() =>
        CurrentOverride = _overridePriorities is { Count: > 0 } ? GetOverrideFromEntity(_overridePriorities[^1]) : null;
}

/// <summary>A stat with one value: its base value, changed by effects and abilities, within the stat's bounds.</summary>
public abstract class StatComponent : BaseComponent
{
    /// <summary>
    /// Neither this field nor the next may become readonly: their changing methods would then work
    /// on a temporary copy of the struct and the change would be lost.
    /// </summary>
    private ValueModification _modification;
    private ValueOverride _override;

    /// <summary>
    /// Percentages are calculated from this value. Setting the field alone does not update them;
    /// the Initial case of ApplyModifier does both.
    /// </summary>
    public int InitialValue;

    /// <summary>
    /// Calculated at each read, and only the result is clamped, not the sum. With the default
    /// bounds, a base of 10 and modifications of -15 give 0; a further 10 then gives 5, because the
    /// sum is -5 and not -15 + 10 counted from 0.
    /// </summary>
    public int CurrentValue =>
        Clamp(_override.GetOverrideValueWithModification(_modification.ModificationValue) ?? InitialValue + _modification.ModificationValue);

    public int ModificationValue => _modification.ModificationValue;
    public OrderedDictionary<EntityId, StatModification> Modifications => _modification.Modifications;
    public int? OverrideValue => _override.OverrideValue;
    public int? OverrideValueWithModification => _override.GetOverrideValueWithModification(ModificationValue);

    /// <summary>
    /// Subclasses override the two bounds. CurrentValue asks for them at each read, so a bound that
    /// changes takes effect at once.
    /// </summary>
    public virtual int GetMinimumValue() => 0;
    public virtual int GetMaximumValue() => int.MaxValue;

    public virtual void Initialize(int initialValue)
    {
        InitialValue = initialValue;
        _modification.Reset();
        _override.Reset();
    }

    /// <summary>Drops all modifications and overrides.</summary>
    public virtual void Reset()
    {
        _modification.Reset();
        _override.Reset();
    }

    public void Modify(EntityId source, int amount, bool isMultiplier = false) =>
        _modification.Modify(source, amount, isMultiplier, InitialValue);

    public void ReverseModification(EntityId source) => _modification.ReverseModification(source);
    public int GetModificationFromEntity(EntityId source) => _modification.GetModificationFromEntity(source);

    public void Override(EntityId source, int value, bool isModifiable) => _override.SetOverride(source, value, isModifiable);
    public void RemoveOverride(EntityId source) => _override.RemoveOverride(source);
    public StatOverride? GetOverrideFromEntity(EntityId source) => _override.GetOverrideFromEntity(source);
    public StatOverride? GetOverride(EntityId? source = null) => _override.GetOverride(source);

    /// <summary>The part of a modification that the base value can take before it reaches a bound.</summary>
    public int ModificationThatCanBeAdded(int value) => value < 0
        ? (int)Math.Max(value, (long)GetMinimumValue() - InitialValue)
        : (int)Math.Min(value, (long)GetMaximumValue() - InitialValue);

    /// <summary>
    /// This kind of stat is not drained, so current and maximum are the same and nothing is ever
    /// missing. The source matters only for modifications and overrides. The two removing parts are
    /// orders to ApplyModifier and have no value to read.
    /// </summary>
    public int GetStatPart(StatPart statPart, EntityId? source = null) => statPart switch
    {
        StatPart.Current or StatPart.Maximum => CurrentValue,
        StatPart.Initial => InitialValue,
        StatPart.Missing => 0,
        StatPart.Modification or StatPart.MultiplierModification =>
            source is { } id ? GetModificationFromEntity(id) : ModificationValue,
        StatPart.Override => GetOverride(source)?.Value ?? 0,
        StatPart.ResetModification or StatPart.RemoveOverride => throw new NotImplementedException(statPart.ToString()),
        _ => throw new ArgumentOutOfRangeException(nameof(statPart), statPart, null),
    };

    /// <param name="source">The source of the modification that brings the stat to the value, when the modifier sets the current value.</param>
    public void ApplyModifier(StatModifier modifier, EntityId source)
    {
        // Apart from Current and Initial, the cases handled here need the modifier to carry an
        // entity id, under which the change is stored and can be taken back.
        switch (modifier.Stat.Part)
        {
            case StatPart.Current:
                // Reaches the value through a modification and leaves the base alone. With a base
                // of 8 and 2 from this source, the current value is 10; setting it to 4 adds -6,
                // so the source now stands at -4.
                Modify(source, modifier.Value - CurrentValue);
                break;
            case StatPart.Initial:
                InitialValue = modifier.Value;
                _modification.UpdateInitialValue(modifier.Value);
                break;
            case StatPart.Modification:
                Modify(modifier.EntityId!.Value, modifier.Value);
                break;
            case StatPart.MultiplierModification:
                Modify(modifier.EntityId!.Value, modifier.Value, isMultiplier: true);
                break;
            case StatPart.ResetModification:
                ReverseModification(modifier.EntityId!.Value);
                break;
            case StatPart.Override:
                Override(modifier.EntityId!.Value, modifier.Value, modifier.IsModifiable);
                break;
            case StatPart.RemoveOverride:
                RemoveOverride(modifier.EntityId!.Value);
                break;
            default:
                throw new NotImplementedException(modifier.Stat.Part.ToString());
        }
    }

    public override IComponent Copy()
    {
        var copy = (StatComponent)base.Copy();
        // Both structs need their own Copy, or a change to the copied component would show up in
        // this one.
        copy._modification = _modification.Copy();
        copy._override = _override.Copy();
        return copy;
    }

    /// <summary>
    /// Should the bounds ever cross, the maximum wins because it is applied last.
    /// </summary>
    protected int Clamp(int value) => Math.Min(GetMaximumValue(), Math.Max(GetMinimumValue(), value));

    protected string DescribeAs(string name) =>
        $"[{name} Current:{CurrentValue}, Initial:{InitialValue}, Modified:{ModificationValue}, Override:{OverrideValue}]";
}

/// <summary>A stat that is drained and filled up again, such as health. Modifications and overrides concern its maximum.</summary>
public abstract class FillUpStatComponent : BaseComponent
{
    public int InitialValue;
    /// <summary>
    /// The maximum before modifications and overrides; CurrentMaximumValue is the one that counts.
    /// </summary>
    public int MaximumValue;
    /// <summary>
    /// Stored, not calculated: modifying or overriding the maximum does not move it.
    /// </summary>
    public int RemainingValue;

    /// <summary>Reductions stop here unless they ignore it.</summary>
    public int? MinimumValue;

    /// <summary>The damage that exceeded the remaining amount.</summary>
    public int OverReduce;

    private ValueModification _maximumValueModification;
    private ValueOverride _maximumValueOverride;

    public int CurrentMaximumValue => OverrideValueWithModification ?? MaximumValue + ClampedModifiedValue;

    /// <summary>
    /// Keeps InitialValue plus the result between 0 and int.MaxValue. With an initial value of 100,
    /// a modification of -150 counts as -100. The limits are calculated as long so that they cannot
    /// overflow.
    /// </summary>
    public int ClampedModifiedValue =>
        (int)Math.Clamp(ModificationValue, -(long)InitialValue, int.MaxValue - (long)InitialValue);

    /// <summary>
    /// Leaves out what exceeds the base value: with 120 remaining and an initial value of 100 this
    /// is 100.
    /// </summary>
    public int CappedRemainingValue => Math.Min(RemainingValue, InitialValue);

    public int ModificationValue => _maximumValueModification.ModificationValue;
    public OrderedDictionary<EntityId, StatModification> Modifications => _maximumValueModification.Modifications;
    public int? OverrideValue => _maximumValueOverride.OverrideValue;
    public int? OverrideValueWithModification => _maximumValueOverride.GetOverrideValueWithModification(ModificationValue);

    /// <summary>
    /// Fills the stat completely. Unlike in StatComponent, modifications and overrides stay in
    /// place, and so does MinimumValue.
    /// </summary>
    public void Initialize(int value)
    {
        InitialValue = MaximumValue = RemainingValue = value;
        ResetOverReduce();
    }

    /// <summary>
    /// Negative when the maximum has dropped below the remaining amount.
    /// </summary>
    public int Missing() => CurrentMaximumValue - RemainingValue;

    public int MaxFillUp(int amount) => Math.Min(amount, Missing());

    /// <returns>The amount added.</returns>
    public int FillUp(int amount)
    {
        // Must be worked out before RemainingValue changes. With 90 of 100 remaining, filling up
        // by 25 adds and returns 10.
        var added = MaxFillUp(amount);
        ResetOverReduce();
        RemainingValue += added;
        return added;
    }

    /// <summary>
    /// Only calculates, while Reduce carries it out. With 10 remaining and a minimum of 1, an
    /// amount of 15 becomes 9, or 10 if the minimum is ignored.
    /// </summary>
    public int MaxReduce(int amount, bool ignoreMinimum)
    {
        var reduced = Math.Min(amount, RemainingValue);
        return ignoreMinimum ? reduced : MaxReduceByMinimum(reduced);
    }

    public int MaxReduceByMinimum(int amount) => MaxReduceByMinimum(amount, out _);

    public int MaxReduceByMinimum(int amount, out bool wasReduced)
    {
        // The inner Math.Min covers an amount that is already below the minimum: with 3 remaining
        // and a minimum of 5 it gives 3 - 3 = 0, where 3 - 5 would give a negative reduction.
        var reduced = MinimumValue is { } minimum
            ? Math.Min(amount, RemainingValue - Math.Min(RemainingValue, minimum))
            : amount;
        wasReduced = reduced < amount;
        return reduced;
    }

    /// <returns>The amount taken away.</returns>
    public int Reduce(int damage, bool ignoreMinimum)
    {
        // Negative damage counts as 0, so a reduction cannot fill the stat up.
        var amount = Math.Max(0, damage);
        var reduced = MaxReduce(amount, ignoreMinimum);
        RemainingValue -= reduced;
        // Also true when there is no minimum. With 10 remaining and damage of 15, 10 are taken and
        // 5 are added here. The excess of several reductions adds up until ResetOverReduce.
        if (MinimumValue is not > 0) OverReduce += Math.Max(0, amount - reduced);
        return reduced;
    }

    public void ResetOverReduce() => OverReduce = 0;

    /// <summary>
    /// A percentage refers to InitialValue, not to the maximum as already modified, so the order of
    /// several sources does not matter.
    /// </summary>
    public void ModifyMax(EntityId source, int amount, bool isMultiplier = false) =>
        _maximumValueModification.Modify(source, amount, isMultiplier, InitialValue);

    public void ReverseMaxModification(EntityId source) => _maximumValueModification.ReverseModification(source);
    public int GetModificationFromEntity(EntityId source) => _maximumValueModification.GetModificationFromEntity(source);

    public void OverrideMax(EntityId source, int value, bool isModifiable) =>
        _maximumValueOverride.SetOverride(source, value, isModifiable);

    public void RemoveMaxOverride(EntityId source) => _maximumValueOverride.RemoveOverride(source);
    public StatOverride? GetOverride(EntityId? source = null) => _maximumValueOverride.GetOverride(source);

    /// <summary>The remaining share of the maximum, at least 0; the greatest number there is when the maximum is 0.</summary>
    public Fix64 RemainingPercentage() => Fix64.Max(Fix64.Zero, (Fix64)RemainingValue / CurrentMaximumValue);

    /// <inheritdoc cref="RemainingPercentage"/>
    public Fix64 MissingPercentage() => Fix64.Max(Fix64.Zero, (Fix64)Missing() / CurrentMaximumValue);

    /// <summary>
    /// Current means the remaining amount here, and Override falls back to the unmodified maximum
    /// where StatComponent gives 0. CurrentPct is a rounded whole percentage: 1 of 3 remaining
    /// gives 33.
    /// </summary>
    public int GetStatPart(StatPart statPart, EntityId? source = null) => statPart switch
    {
        StatPart.Current => RemainingValue,
        StatPart.CurrentPct => (int)Fix64.Round(RemainingPercentage() * 100),
        StatPart.Maximum => CurrentMaximumValue,
        StatPart.Initial => InitialValue,
        StatPart.Missing => Missing(),
        StatPart.Modification or StatPart.MultiplierModification =>
            source is { } id ? GetModificationFromEntity(id) : ModificationValue,
        StatPart.Override => OverrideValue ?? MaximumValue,
        _ => throw new ArgumentOutOfRangeException(nameof(statPart), statPart, null),
    };

    public void ApplyModifier(StatModifier modifier)
    {
        switch (modifier.Stat.Part)
        {
            case StatPart.Current:
                ResetOverReduce();
                // Set exactly as given, without going through the limits that FillUp and Reduce
                // apply.
                RemainingValue = modifier.Value;
                break;
            case StatPart.Maximum:
                MaximumValue = modifier.Value;
                ResetOverReduce();
                // ClampedModifiedValue takes its limits from InitialValue, so the two must agree
                // to keep the modified maximum within range. The remaining amount stays.
                InitialValue = modifier.Value;
                break;
            case StatPart.Initial:
                Initialize(modifier.Value);
                // Initialize has refilled the stat but left percentages at the old base; this
                // brings them and their sum in line.
                _maximumValueModification.UpdateInitialValue(modifier.Value);
                break;
            case StatPart.Modification:
                ModifyMax(modifier.EntityId!.Value, modifier.Value);
                break;
            case StatPart.MultiplierModification:
                ModifyMax(modifier.EntityId!.Value, modifier.Value, isMultiplier: true);
                break;
            case StatPart.ResetModification:
                ReverseMaxModification(modifier.EntityId!.Value);
                break;
            case StatPart.Override:
                OverrideMax(modifier.EntityId!.Value, modifier.Value, modifier.IsModifiable);
                break;
            case StatPart.RemoveOverride:
                RemoveMaxOverride(modifier.EntityId!.Value);
                break;
            default:
                throw new NotImplementedException(modifier.Stat.Part.ToString());
        }
    }

    public override IComponent Copy()
    {
        var copy = (FillUpStatComponent)base.Copy();
        // Gives the copy its own dictionaries, so modifying its maximum leaves this component
        // untouched.
        copy._maximumValueModification = _maximumValueModification.Copy();
        copy._maximumValueOverride = _maximumValueOverride.Copy();
        return copy;
    }
}

/// <summary>One of the values of a multi-value stat. The stat's own value has the id <see cref="EntityId.NO_ENTITY"/>.</summary>
public readonly record struct MultiValueStatEntry(EntityId Id, int Value);

/// <summary>A stat that has its own value and one value for each of some sources, such as the blocks that effects grant.</summary>
public abstract class MultiValueStatComponent : StatComponent
{
    /// <summary>
    /// Null until a source adds a value, so the reading methods check for null instead of creating
    /// it.
    /// </summary>
    private OrderedDictionary<EntityId, MultiValueStatEntry>? _additionalValues;

    // The list that <see cref="GetAllValues"/> fills, no part of the battle's state.
    [JsonIgnore] private List<MultiValueStatEntry> _allValues = [];

    public OrderedDictionary<EntityId, MultiValueStatEntry> AdditionalValues => _additionalValues ??= [];

    public override void Initialize(int initialValue)
    {
        // Values granted by sources belong to the old state and go together with the modifications
        // and overrides that the base method clears.
        _additionalValues?.Clear();
        base.Initialize(initialValue);
    }

    /// <summary>Drops the additional values; the stat's own value stays.</summary>
    public override void Reset() => _additionalValues?.Clear();

    public void AddValue(EntityId source, int value)
    {
        // A new value replaces the source's earlier one: 3 and then 5 leave 5, not 8. Zero is
        // ignored and leaves an earlier value in place. The bounds are applied when the value is
        // stored.
        if (value != 0) AdditionalValues[source] = new(source, Clamp(value));
    }

    public void RemoveValue(EntityId source) => _additionalValues?.Remove(source);

    public MultiValueStatEntry GetDefaultEntry() => new(EntityId.NO_ENTITY, CurrentValue);

    /// <summary>
    /// The stat's modifications apply on top of the stored value: 4 with a modification of 2 is
    /// returned as 6. Null means that the source has no value.
    /// </summary>
    public MultiValueStatEntry? GetAdditionalValueByEntity(EntityId source) =>
        _additionalValues != null && _additionalValues.TryGetValue(source, out var entry)
            ? new(source, entry.Value + ModificationValue)
            : null;

    /// <summary>
    /// Accepts the id of the default entry too, so an id taken from any entry can be passed back
    /// in.
    /// </summary>
    public MultiValueStatEntry? GetValueByEntity(EntityId source) =>
        source == EntityId.NO_ENTITY ? GetDefaultEntry() : GetAdditionalValueByEntity(source);

    /// <summary>The stat's own value and all others. The next call overwrites the list.</summary>
    public List<MultiValueStatEntry> GetAllValues()
    {
        _allValues.Clear();
        // The stat's own value comes first, before those of the sources.
        _allValues.Add(GetDefaultEntry());
        if (_additionalValues != null)
            foreach (var (_, entry) in _additionalValues)
                _allValues.Add(entry);
        return _allValues;
    }

    public override IComponent Copy()
    {
        var copy = (MultiValueStatComponent)base.Copy();
        copy._additionalValues = _additionalValues is { Count: > 0 } ? new(_additionalValues) : null;
        // With a shared list, GetAllValues on the copy would overwrite the result that a caller
        // got from this component.
        copy._allValues = [];
        return copy;
    }
}

/// <summary>The values that an effect adds to multi-value stats.</summary>
public sealed class MultiValueStatEntryComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(MultiValueStatEntryComponent)];

    public List<StatValue> Stats = [];

    public override ComponentId GetComponentId() => ComponentId;

    public override IComponent Copy()
    {
        var copy = (MultiValueStatEntryComponent)base.Copy();
        // Gives the copy its own list, so that adding or removing a stat there does not change
        // this component.
        copy.Stats = [.. Stats];
        return copy;
    }

    public override string ToString() => $"[MultiValueStatModifierComponent stat: {string.Join(',', Stats)}]";
}
