namespace KalnMeta;

// The words in these classes name pictures that the client makes. "./play content" reports words that it does not know.

/// <summary>Describes the look of an ability or trait. Fields that are left out follow from the ability's kind.</summary>
public class LookDto
{
    /// <summary>The icon on the ability's button. It may be followed by a colour, by "more" or "less", or by a rarity for the frame.</summary>
    public string? icon;
    /// <summary>The element, which gives the ability its colours. Without one they are those of its user.</summary>
    public string? element;
    /// <summary>The thing that the ability strikes with, such as a saw; without one it is plain light.</summary>
    public string? thing;
    /// <summary>The things of the further strikes, where they differ from the first: "saw, flame".</summary>
    public string? next;
    /// <summary>The thing that is shown while the ability is prepared, where it differs from the one that strikes.</summary>
    public string? sign;
    /// <summary>How the strike gets to its target. By default it comes from the unit's hand or weapon.</summary>
    public string? way;
    /// <summary>The sound; by default that of the element.</summary>
    public string? sound;
    /// <summary>What is seen when the ability changes a blow: a colour, or a thing and its colour.</summary>
    public string? blow;
}

public class EffectLookDto : LookDto
{
    /// <summary>The ability that causes the effect. The effect takes over its look, except for the colours and what is set here.</summary>
    public string? of;
    /// <summary>What appears on a unit when it gets the effect: a thing and its colour, such as "web Steel", or a colour alone for plain light.</summary>
    public string? seen;
    /// <summary>What the effect strikes others with: a thing and its colour.</summary>
    public string? strikes;
    /// <summary>The icon on a unit that has the effect. Without one the unit is shown as stronger or weaker.</summary>
    public string? state;
    /// <summary>Whether units on a tile with this effect will be struck.</summary>
    public bool threat;
}

/// <summary>Describes the figure of a unit. Everything that is left out follows from the unit's kind and abilities.</summary>
public class UnitLookDto
{
    public string? plan;
    public string? weapon;
    public string? trade;
    public string? oddity;
    /// <summary>The outline that only this hero has on the board.</summary>
    public string? stature;
    /// <summary>What the unit's normal attack looks like if it is no weapon: a thing and its colour, such as "tendril Blood".</summary>
    public string? strikes;
    /// <summary>The name of an object that is shown in place of a body.</summary>
    public string? figure;
    public float? size;
    public bool shield;
    public bool boss;
    public bool ghost;
    /// <summary>From 0 to 39; chooses cape, banner, halo and the tone of the shoulders, so that heroes of one people can be told apart.</summary>
    public int? crest;
    /// <summary>Two colours in place of those of the people: "E0382C 8A1C1C".</summary>
    public string? colours;
}
