using KalnBattle;
using KalnBattle.AI;
using KalnCore;

namespace Kaln;

/// <summary>How a forecast was wrong about a unit, the worst first.</summary>
public enum Mistake { LivedOn, HurtUntold, LostMore, LostLess }

public sealed record WrongForecast(Mistake Mistake, ActiveAbilityType Ability, string Details);

/// <summary>The results of comparing the forecasts of abilities with what the abilities did.</summary>
public sealed class ToldBlows
{
    public int Forecasts;

    /// <summary>The number of comparisons: each unit counts once for each ability that hurt it or was foretold to.</summary>
    public int Units;
    public readonly List<WrongForecast> Mistakes = [];
    public TimeSpan Time;
}

/// <summary>Asks before each ability for the forecast that a player would see, and compares the forecast with the outcome, without changing the battle.</summary>
public sealed class ForecastJudge(KalnRunner runner, ToldBlows told) : IAiInputMessageListener, IStreamListener
{
    private readonly IMatchState _state = runner.Match.GetState();
    private readonly BattleForecast _forecast = new(runner);
    private readonly Dictionary<EntityId, (int Health, int Shield)> _before = [];
    private readonly Dictionary<EntityId, UnitForecast> _foretold = [];

    /// <summary>For each unit whether its last blow was critical or blocked, and where it came from.</summary>
    private readonly Dictionary<EntityId, (bool Crit, bool Block, string By)> _blows = [];
    private ActiveAbilityMessage? _message;
    private (EntityId, int) _turn;

    private (EntityId, int) Turn => (_state.GetCurrentPlayerEntityId(), _state.GetMatchTurn().GetAmountOfTurnsEnded(0));

    public void Listen(IInputMessage message)
    {
        // Messages while another ability runs belong to that ability.
        if (_state.GetCurrentPhase() != null) return;
        // What happens at the end of a turn is not caused by the ability, so the comparison comes before it.
        if (_message != null && _turn == Turn) Judge(_message);
        _message = null;
        if (message is not ActiveAbilityMessage use || _state.Get(use.CasterId) is not { } caster || !caster.IsUnit() || _state.Get(use.TargetId) is not { } target) return;
        var start = TimeProvider.System.GetTimestamp();
        var foretold = _forecast.Predict(caster, null, target, use.ActiveAbilityType);
        told.Time += TimeProvider.System.GetElapsedTime(start);
        if (foretold.Count == 0) return;
        told.Forecasts++;
        (_message, _turn) = (use, Turn);
        _before.Clear();
        _foretold.Clear();
        _blows.Clear();
        foreach (var unit in _state.GetPool(EntityPool.AliveUnits)) _before.Add(unit.Id, (unit.GetStat(StatType.Health, StatPart.Current), unit.GetStat(StatType.Shield, StatPart.Current)));
        foreach (var unit in foretold) _foretold.Add(unit.Unit, unit);
        // For a normal attack players see the plain prediction, unless the trial run knows more.
        if (!StaticBattleRules.ActiveAbility.IsRegularAttack(use.ActiveAbilityType) || !target.IsUnit() || _forecast.Find(target) is not { } tried) return;
        var blow = runner.InternalBattleQuery.GetNormalAttackPrediction(caster, target, caster.GetMainTile(_state));
        if (!tried.Corrects(blow))
            _foretold[target.Id] = tried with { Least = Sum(blow.HealthDamageWithBlock.Min, blow.ShieldDamageWithBlock.Min), Most = Sum(blow.HealthDamage.Max, blow.ShieldDamage.Max) };

        int Sum(int ofHealth, int ofShield) => Math.Min(ofHealth, _before[target.Id].Health) + Math.Min(ofShield, _before[target.Id].Shield);
    }

    public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) { }
    public void FinishGroup() { }

    public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
    {
        if (actionType != StepType.UnitDamaged || _message == null) return;
        var (crit, block, _) = _blows.GetValueOrDefault(entityId);
        _blows[entityId] = (crit || Is(TagKey.Attack_DidCrit), block || Is(TagKey.Attack_DidBlock) || Is(TagKey.Attack_DidEvade), OwnHarmListener.NameOf(tags));

        bool Is(TagKey key) => tags.GetValueOrDefault(key) > 0;
    }

    private void Judge(ActiveAbilityMessage message)
    {
        foreach (var (id, before) in _before)
        {
            if (_state.Get(id) is not { } unit || unit.IsSteppable()) continue;
            var isDead = unit.IsDead(_state);
            var (ofHealth, ofShield) = isDead ? before : (before.Health - unit.GetStat(StatType.Health, StatPart.Current), before.Shield - unit.GetStat(StatType.Shield, StatPart.Current));
            // Counted as in forecasts: a shield that appears after the blow gives no health back.
            var lost = ofHealth + (ofHealth > 0 ? Math.Max(0, ofShield) : ofShield);
            var foretold = _foretold.GetValueOrDefault(id);
            // A unit that has died and revived has lost all its health, and got some of it back.
            if (foretold is { MayRise: true, WillFall: true } && !isDead) continue;
            if (lost <= 0 && !foretold.IsHurt) continue;
            told.Units++;
            var (crit, block, by) = _blows.GetValueOrDefault(id);
            // Where a critical hit is possible, players read how much it takes at most.
            var most = crit ? Math.Max(foretold.Most, foretold.MostIfCritical + Math.Max(0, ofShield)) : foretold.Most;
            Mistake? mistake = foretold.IsHurt && foretold.WillDie && !isDead ? Mistake.LivedOn : lost > 0 && !foretold.IsHurt ? Mistake.HurtUntold
                : lost > most ? Mistake.LostMore : lost < foretold.Least ? Mistake.LostLess : null;
            if (mistake is not { } wrong) continue;
            told.Mistakes.Add(new(wrong, message.ActiveAbilityType,
                $"{_state.Get(message.CasterId)?.GetUnitId()} at {unit.GetUnitId()}, turn {_turn.Item2 + 1}: {foretold.Least} to {most} of {before.Health} + {before.Shield} foretold, {lost} came{(by == null ? "" : $" by {by}")}{(crit ? ", critical" : "")}{(block ? ", blocked" : "")}"));
        }
    }
}
