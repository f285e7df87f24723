using System.Collections;
using System.Reflection;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// What each ability, effect and trait counts as, whom it may be aimed at from where, when it is asked again, and which numbers its description has. KindDiary.txt tells of
/// each kind what is usual, and of each of them only what is different there.
/// </summary>
/// <remarks>
/// A line that no longer holds is named with what stands there now. If that was meant, KALN_ANEW=1 ./check test Diary writes all lines anew. What is usual stays so, however
/// many others there are by then: only of a rule that no line tells yet it is what most have.
/// </remarks>
public class KindDiaryTests
{
    private const BindingFlags Open = BindingFlags.Public | BindingFlags.Instance;

    private static readonly LineDiary _diary = new("abilities", "KindDiary.txt");

    private readonly Battle _battle;
    private readonly IEntity _owner, _enemy;

    public KindDiaryTests()
    {
        var scene = AbilityDiaryTests.Arrange(AbilityDiaryTests.Places[0], _ => { });
        _battle = scene.Start().Battle;
        (_owner, _enemy) = (scene["u"].Entity, scene["A"].Entity);
    }

    [Fact]
    public void EachIsWhatItsLineSays()
    {
        var (abilities, effects) = (_battle.Runner.AbilitiesDatabase, _battle.Runner.EffectsDatabase);
        _diary.Compare(
        [
            .. Tell<ActiveAbilityType>("", type => Registrations.All.Build(type) == null ? [] : [abilities.GetActive(type)]),
            .. Tell<TriggeredAbilityType>(".", type => Registrations.All.Build(type) == null ? [] : abilities.GetTriggered(type)),
            .. Tell<EffectType>("+", type => Registrations.All.Build(type) == null ? [] : [effects.GetEffect(type)]),
            .. Tell<UnitTrait>(":", _ => []),
        ]);
    }

    /// <param name="mark">As in the other diaries.</param>
    /// <param name="find">What carries it.</param>
    private IEnumerable<string> Tell<T>(string mark, Func<T, IEnumerable<object>> find) where T : struct, Enum
    {
        var rules = typeof(StaticBattleRules).GetNestedTypes().SelectMany(it => it.GetMethods(BindingFlags.Public | BindingFlags.Static))
            .Where(it => it.GetParameters() is [{ ParameterType: var type }] && type == typeof(T)).ToList();
        var all = Enum.GetValues<T>().Distinct().Select(type => (Name: mark == "+" ? $"+{type}" : $"{type}{mark}", Facts: (List<(string Name, string Value)>)
        [
            .. rules.Select(it => (it.Name, Word(it.Invoke(null, [type])) is var word && word == $"{type}" ? "itself" : word)), .. find(type).SelectMany(Describe),
        ])).ToList();
        var lines = _diary.Read();
        var told = all.SelectMany(it => lines.GetValueOrDefault(it.Name, [])).Select(NameOf).ToHashSet();
        var named = lines.GetValueOrDefault(typeof(T).Name, []).ToDictionary(NameOf, it => it[(NameOf(it).Length + 1)..]);
        // What only a few have is told of each.
        var usual = all.SelectMany(it => it.Facts).GroupBy(it => it.Name).Where(it => named.ContainsKey(it.Key) || !told.Contains(it.Key) && it.Count() > all.Count / 2)
            .ToDictionary(it => it.Key, it => named.GetValueOrDefault(it.Key) ?? it.CountBy(fact => fact.Value).MaxBy(count => count.Value).Key);
        yield return $"{typeof(T).Name} | {string.Join(" | ", usual.Select(it => $"{it.Key} {it.Value}"))}";
        foreach (var (name, facts) in all)
            if (facts.Where(it => it.Value != usual.GetValueOrDefault(it.Name, "")).ToList() is { Count: > 0 } own) yield return $"{name} | {string.Join(" | ", own.Select(it => $"{it.Name} {it.Value}"))}";
    }

    private static string NameOf(string fact) => fact.Split(' ')[0];

    private IEnumerable<(string Name, string Value)> Describe(object part)
    {
        foreach (var it in part.GetType().GetProperties(Open))
            if (IsWord(it.PropertyType)) yield return (it.Name, Word(it.GetValue(part)));
        foreach (var it in part.GetType().GetMethods(Open))
            if (!it.IsSpecialName && it.GetParameters().Length == 0 && it.Name != nameof(GetHashCode) && IsWord(it.ReturnType)) yield return (it.Name, Word(it.Invoke(part, [])));
        AbilityEntities attack = new(
            caster: _owner, actor: _owner, target: _enemy, owner: _owner, casterTiles: _owner.GetTiles(_battle.State), targetTiles: _enemy.GetTiles(_battle.State), activePlayer: _battle.State.GetCurrentPlayer());
        if (part is IActiveAbility { TargetingOptions: var aim } active)
        {
            yield return ("Aim", $"{aim.Rules} {aim.Range.OnlyAdjacent} {aim.Range.UseRangeFromConfig} {aim.Range.UseWholeBoard} {aim.Range.OverrideRange} {aim.ForceMeleeTarget} {aim.IsSelfCasting}");
            yield return ("Numbers", Numbers(() => active.GetLocalizationData(new(2), attack)));
        }
        if (part is ITriggeredAbility passive) yield return ("Numbers", Numbers(() => passive.GetLocalizationData(new(2), attack)));
        if (part is IEffect effect) yield return ("RefreshesFor", Word(Enum.GetValues<RefreshEffectTrigger>().Where(effect.ShouldRefreshForTrigger)));
    }

    /// <summary>Some need more than an attack.</summary>
    private static string Numbers(Func<Dictionary<AbilityParam, int>?> get)
    {
        try { return string.Join(' ', (get() ?? []).Select(it => $"{it.Key}={it.Value}")); }
        catch (Exception e) when (e is NullReferenceException or InvalidOperationException or KeyNotFoundException) { return "unknown"; }
    }

    private static bool IsWord(Type type) => (Nullable.GetUnderlyingType(type) ?? type) is var plain && (plain.IsEnum || plain == typeof(bool) || plain == typeof(int) || plain == typeof(AbilityOrEffect));

    private static string Word(object? value) => value switch
    {
        null => "none",
        string text => text,
        IEnumerable all => string.Join(' ', all.Cast<object>().Select(Word)),
        _ => $"{value}",
    };
}
