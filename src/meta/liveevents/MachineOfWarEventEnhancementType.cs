/*
 * Names the enhancement kinds read from JSON, with Unknown passed to the converter as its
 * argument.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

[JsonConverter(typeof(DefaultEnumJsonParser), MachineOfWarEventEnhancementType.Unknown)]
public enum MachineOfWarEventEnhancementType { Resurrect = 0, Heal = 1, LifeSteal = 2, Summons = 3, HitBoost = 4, Regeneration = 5, Unknown = 999 }
