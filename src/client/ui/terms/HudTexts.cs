using System.Text;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Translated texts for the battle's interface, and for other texts that code puts together.</summary>
internal static class HudTexts
{
    public const string PlayerTurn = "UI/BattleHUD_TurnIndicator_Player", AllyTurn = "UI/BattleHUD_TurnIndicator_Ally", EnemyTurn = "UI/BattleHUD_TurnIndicator_Enemy",
        OpponentTurn = "UI/BattleHUD_TurnIndicator_Opponent";

    /// <summary>The text for the preparation before the first turn.</summary>
    public static (string Term, string Color) Preparation => ("UI/BattleHUD_TurnIndicator_Preparation", "gold");

    /// <summary>The text that tells whose turn it is, with its colour.</summary>
    /// <param name="people">The players on this device.</param>
    public static (string Term, string Color) Turn(EntityId player, bool isPlayedHere, bool isAlly, IReadOnlyList<EntityId> people) =>
        isPlayedHere ? (TurnOf(player, people), "gold") : isAlly ? (AllyTurn, "own+35") : (EnemyTurn, "enemy+35");

    /// <summary>The turn of a player. When two players share the device they are numbered.</summary>
    private static string TurnOf(EntityId player, IReadOnlyList<EntityId> people) =>
        people.Count < 2 || !people.Contains(player) ? PlayerTurn : player == people[0] ? "UI/BattleHUD_TurnIndicator_Player1" : "UI/BattleHUD_TurnIndicator_Player2";

    /// <summary>The translated text. If there is none, the last part of the term is written as words.</summary>
    public static string Get(string term, params ReadOnlySpan<(string Name, string Value)> parameters)
    {
        if (!Terms.TryGet(term, out var text)) return Terms.Miss(term) ?? InWords(term[(term.LastIndexOf('/') + 1)..].Replace("_Name", "", StringComparison.Ordinal));
        foreach (var (name, value) in parameters)
            if (Terms.TryGetForNumber(term, name, value, out var variant)) text = variant;
        foreach (var (name, value) in parameters) text = text.Replace("{[" + name + "]}", value, StringComparison.Ordinal);
        return text;
    }

    /// <summary>The text that a method of <see cref="KalnLocalization"/> sets.</summary>
    public static string Get(Action<Localize> text)
    {
        SceneObject line = new("Words", typeof(TextLabel), typeof(Localize));
        text(line.Get<Localize>()!);
        var words = line.Get<TextLabel>()!.Text;
        EngineObject.DestroyNow(line);
        return words;
    }

    /// <inheritdoc cref="Get(Action{Localize})"/>
    public static string Get<T>(Action<Localize, T> text, T value) => Get(label => text(label, value));

    /// <inheritdoc cref="Get(Action{Localize})"/>
    public static string Get<T1, T2>(Action<Localize, T1, T2> text, T1 first, T2 second) => Get(label => text(label, first, second));

    public static string Range(int least, int most) => least >= most ? Numbers.Write(most) : $"{Numbers.Write(least)}–{Numbers.Write(most)}";

    /// <summary>A text whose parameters are numbered.</summary>
    public static string Format(string term, params object[] arguments) => KalnLocalization.Replace(Get(term), arguments)!;

    public static string AbilityName(IUnitAbility ability) =>
        ability.IsRegularAttack ? Get("UI/BattleHUD_Attack") : ability.IsRegularHeal ? Get("UI/BattleHUD_Heal") : ability.IsRegularRepair ? Get("UI/BattleHUD_Repair")
        : AbilityName(ability.Id);

    public static string AbilityName(string abilityId) =>
        Terms.TryGet($"Abilities/{StaticAbilityVisualRules.CorrectAbilityIdForLoca(abilityId)}_Name", out var name) ? name : InWords(abilityId.StartsWith("Env", StringComparison.Ordinal) ? abilityId[3..] : abilityId);

    /// <summary>The description of an ability with the values of its level. If there is none, only the values are listed.</summary>
    /// <param name="isEnemy">Whether the ability belongs to an enemy. The usual text may address the player, and is replaced by one for enemies.</param>
    public static string AbilityDescription(IUnitAbility ability, bool isEnemy = false) => AbilityDescription(ability.Id, ability.AbilityConfiguration, isEnemy);

    /// <inheritdoc cref="AbilityDescription(IUnitAbility, bool)"/>
    public static string AbilityDescription(string abilityId, StatefulAbilityConfiguration configuration, bool isEnemy)
    {
        var numbers = configuration.GetAllVariablesForLevel();
        var term = $"Abilities/{StaticAbilityVisualRules.CorrectAbilityIdForLoca(abilityId)}";
        if (!Terms.TryGet(term + (isEnemy && Terms.Has(term + "_EnemyDescription") ? "_EnemyDescription" : "_CurrentLevelDescription"), out var text) || text.Length == 0)
            return string.Join("\n", numbers.Take(5).Select(number => Number(number.Key.ToString(), number.Value?.FirstOrDefault() ?? 0)));
        foreach (var (name, values) in numbers)
        {
            if (values == null) continue;
            text = text.Replace("{[" + name + "]}", Numbers.Write(values.FirstOrDefault()), StringComparison.Ordinal);
            // A variable can have a value for each of several targets.
            for (var i = 0; i < values.Count; i++) text = text.Replace($"{{[{name}[{i}]]}}", Numbers.Write(values[i]), StringComparison.Ordinal);
        }
        foreach (var (name, value) in configuration.Constants) text = text.Replace("{[" + name + "]}", value, StringComparison.Ordinal);
        return text;
    }

    /// <summary>The name of an effect. Parts of an effect share the name of the whole; an effect without a name has that of its ability or trait.</summary>
    public static string EffectName(EffectType effect, string? source = null)
    {
        var whole = effect.ToString().Split('_')[0];
        foreach (var term in (string[])[$"UnitEffects/{effect}", $"UnitEffects/{whole}", $"Abilities/{source}", $"Traits/{source}", $"Abilities/{whole}", $"Traits/{whole}"])
            if (Terms.TryGet(term + "_Name", out var name)) return name;
        return InWords(whole);
    }

    /// <summary>The unit's short name, or else its full name or its id as words.</summary>
    public static string UnitName(IVisualUnitData unit) =>
        unit.ShortNameLocalizationKey is { } key && key != "Units/NotLocalized" && Terms.TryGet(key, out var name) ? name : UnitName(unit.UnitModel?.Id ?? "");

    /// <inheritdoc cref="UnitName(IVisualUnitData)"/>
    public static string UnitName(string unitId) => UnitNameTerm(unitId) is var term && Terms.TryGet(term, out var name) ? name : term;

    /// <summary>The term for a unit's name. A unit without one has the name of the unit whose look it shares, or else its id as words.</summary>
    public static string UnitNameTerm(string unitId)
    {
        var id = UnitNamingConventions.GetUnitIdForUniverse(unitId);
        var (plain, units) = (UnitNamingConventions.GetUnitIdWithoutLevel(unitId), Globals.Get()?.unitProgression);
        // Units that exist only in a single battle have their own ids, so that the look is taken from the unit itself.
        return Find(id) ?? Find(units?.GetVisualUnitId(plain)) ?? Find(units?.GetUnitOfAnyKind(plain)?.VisualId) ?? InWords(id);

        static string? Find(string? id) => Terms.Has($"Units/{id}_ShortName") ? $"Units/{id}_ShortName" : Terms.Has($"Units/{id}_Name") ? $"Units/{id}_Name" : null;
    }

    /// <summary>Describes a value by its name: "extraDmgPct" and 20 become "Extra damage: 20%".</summary>
    private static string Number(string name, int value)
    {
        var words = InWords(name).ToLowerInvariant().Split(' ').Select(word => word switch { "dmg" => "damage", "hp" => "health", "min" => "least", "max" => "most", "nr" => "number of", _ => word });
        var text = string.Join(' ', words.Where(word => word != "pct"));
        return $"{char.ToUpperInvariant(text[0])}{text[1..]}: {value}{(name.Contains("pct", StringComparison.OrdinalIgnoreCase) ? "%" : "")}";
    }

    private static string InWords(string name)
    {
        StringBuilder words = new();
        for (var i = 0; i < name.Length; i++)
        {
            // Splits an id into words. Several capitals or digits stay together: "Have A Refill", "RK36 Sniper".
            if (char.IsUpper(name[i]) && words.Length > 0 && words[^1] != ' ' && (char.IsLower(words[^1]) || i + 1 < name.Length && char.IsLower(name[i + 1]))) words.Append(' ');
            words.Append(name[i] == '_' ? ' ' : name[i]);
        }
        return words.ToString();
    }
}
