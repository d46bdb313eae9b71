/** What the records of a battle call their members and their kinds. Whoever adds one there names it here too. */
const MEMBERS = `
  abandoned access accessories accuracy accurate acquireAt activatesAt active activeEra actorIndex
  actorSequence advance age ai aiControls aiEnabled aiProfile aimFactor aimHeading aimKind aimPitch aimPoint
  aimStableAt aimTargetKey aimUpdatedAt airborne airborneTeams aircraft airdrop airshow alive all allowCover
  altitude ambush ammoUpdatedAt ammunition anchor angle annihilation antitank applied approach arc area
  armor armorAssault armorFraction armorReadyAt armorTargetId arrivalShape arrived arrow artillery
  assaultCompleted assaultSquad asset assetId assetType assign assigned at attachedTo attack attackRange
  attackers autocannon automatic autonomous avoidSignature avoidVision balance ball barracks barracksExit
  barracksInsideSince barracksPassThrough base baseGroup baseGroups baseId bases basic batch batchId
  batteries battery batteryCursor battleSupport blast blocked bombRun bombardedAt bombardment bombs breachAt
  build building burstUntil canDamageLabs cannon capacity captureProgress captureRadius captureSeconds
  captureState captured capturedBy capturing carousel cells centerY chargeReadyAt chargeReturnUntil charges
  china cleanupAt closed collisionMode color colors columns combatBehavior combatUntil command commandActive
  commandAllFormations commandBases commandHazardWaiting commandOptions commandOtherFormations commandRoute
  commandTeam commander complete condition configureOnly connected contacts contested corner count counts
  cover coverKind coverState coverVehicleId covered crawler createdAt cross crouched crush currentSpeed
  cursor cursors cutoff damage damageMultiplier danger dangerRadius dangerZones deathVision decision defeat
  defeatScoreLosses defend defenders defense defenseAnchor defenseBaseId defenseBehavior defenseFacing
  defenseHeading defensePoint defenseTargetId delay delegate delegated demolition demolitionReadyAt
  departure deploying deployment deploymentLimits descentSeconds descentStart desktop destination destroyed
  difficulty direct direction disconnected displayFaction dog done draw driveDirection driveTarget drone
  drones dropOrigin dropped duration dx dy dz elapsed enabled encircle end endX endY enemies enemy
  enemyBatchId enemyFaction enemyFireMission enemyGroups enemyKnown enemyLosses enemyReconSupport
  enemyScoutSlots engineer engineerRespawnAt engineers era eraChoices eraControls eraGroups escortId
  escortRejoin escortSlot europe evading evasionGoal eventSequence events exoskeleton expiresAt explicit
  explicitHazardOrder faction factionIcon feint fields fieldwork filledStationOf finale fire fireMode
  firepower fires firing firstCombatAt fixedDamage flights flying focus forcedHit formation formationCounts
  formationId formationStation formationVersion formations friendly friendlyFire friendlyLosses frog
  frogMarkedAt from front fuse ghost goal graphs grenade grenadeReadyAt grenades grid ground groups guided
  gx gy hashCell hazard hazardDisturbed hazardPassThrough hazardPending hazardUntil heading health heavy
  heldOffsets helicopter hit hitEffects hits hold home hosted hostedEver hp id idle ids ifv ignored impact
  impacted impactedAt incoming index india infantry initialMembers initialStrategy inputMode inside intent
  interceptFraction intercepted isReplay joinedLate joiningNeedsSlot joint jointDefense jointHome
  jointSector jointTransform jumpDelay jumpDuration jumpFrom jumpHeight killed kind known lab labId
  labUpgraded label landAt lane lastCombatAt lastCombatContact lastContact lastFireArea lastHazardAt
  lastHitAt lastImpact lastModernTick lastPassiveShot lastPlan lastSalvo lastThreat latitude launchWarning
  launchWarnings leaderId leftBarracks legStarted legacyOasis legsLeft length level lineId lineX local
  localRoom localSeed localSession localSteering losses lure machineAmmo machineAnchors machinePatrol
  machineReloadAt machineRouteAt machinegun magazineShots main maneuver manualFireGraceUntil manualPrepare
  mapId march marchRoute marchShape marching mark marked markedAt matchEnabled matchId material maxHealth
  maxHp maxShieldHp members mergeGoal mergeInto merged mixedEra mobilityFactor mode modern modernBatches
  modernEnemy modernPatrolAt modernPatrolCursor modernRole modernSlot modernWaves moto motoFiredTargets
  moveSpeed movementOrder muzzle name natural nav navigationProfile navigationTests near nearTarget
  needsPath needsReplacement network networkEnemyControls networkEnemyFormations networkFactionState
  networkFire networkOpening networkOwner networkRoster nextAim nextCoordinationAt nextDangerCheck
  nextDefenseMove nextEnemyFirePlan nextEvadeAt nextFireAt nextFireLaneAt nextFollow nextGrenadeScan
  nextHazardPlan nextHazardRoute nextLabAssault nextModernTick nextOrder nextPatrolAt nextReinforcement
  nextRoute nextRouteAt nextScoutReplacement nextShot nextShotAt nextSpawnRetry nextTacticCheck nextVision
  none number officer officerAI officerAction officerCooperation officerDefenseResponse officerEra officerId
  officerIntent officerLevel officerNextAt officerRegroupUntil officerRouteStage officerSignal officerStars
  officerStrategy officerSupportAt officerTactics officers offset opening openingEnemy openingOrder
  operation opponent opponentLeft opponentName opponentPersona opponentPlayerName option orderFacing orderId
  orderShape orderTask orders ordersPerMinute originX originY originalBaseGroup orphan orphanActivityAt
  orphanOrderAt outbound outcome outside ownLosses owner pace paint pairs panicPending passengers path
  pathIndex patrol patrolJob patrolSlot patrolTurn patrolUnitId pattern pendingEnemyReinforcement
  pendingFireArea pendingOwnReinforcement pendingSupport performers persona personal personalBaseGroup
  personalControl personalFactions personalIndex personalOrderRevision personalPaint personalPlan
  personalProfiles personnelFatal personnelHitSlot personnelRound phase physicsProgressAt
  physicsProgressDistance physicsRuntime pitch placedMarch placementId plan planQueue planted planting
  player playerName playerPaint pocketScale pointDefenseRange points position posture preparing prevented
  previousPosition probe progress projectileId projectiles prone protectedResearch protocol push px py
  queued quiet radius randomState raw reach reachable reaction ready readyAt reason recall rechargeAt
  rechargeSeconds recon reconSupport recoveredScoutPeople reinforce reinforcementClocks reinforcementJoining
  reinforcementTargetId releaseVelocity relief reliefForSlot reloadFactor reloadSeconds reloadStarted
  reloadUntil reloading relocating relocationLastProgress remaining remainingMs replace replacement
  replanAfter replayFogMask replayFogTeam required research researchLost researchObjective researching
  reserveSupport reservedFirePoint resolve result resume resumeGoal resumeRush retryHomeAt retryPositionAt
  return returnAt returnDuration returnFrom returning revealedUntil revision rifle robot robots rocket
  rockets role room roster rounds route routeCache routeReadyAt routeStage rows running rush rx ry salvo
  salvoId salvosCompleted scale scheduledAt score scout scoutGroups scoutId scoutPeople scoutPlan scoutSlots
  scouts sector sectorId selected selectedFormation sent sequence settings setupEnemyFaction shape shield
  shieldActive shieldHeading shieldHp shieldLostAt shieldTrackAt shots shotsFired sightBlocking signals
  signature smoke smokeColor smokeSize snake sniper source sourceHeight sourceId sourceKnown sourceRole
  sourceTeam sourceType soviet spatial spawnOrigins specialUnits spectator speed speedFactor staffBlocked
  stage stageTime stalemate stalemateAt standing start startY startedAt state stationDefending stationOrigin
  stationShape stationSlots stationaryTank status sticky stickyTail strategies strategy style submitted
  supportEntitlement supportIdleSince supportModern supportOrderAt supportSerial supportStage supportUnits
  surrender tactic tacticalRole tacticalRoute tactics tail takeover tank tankId target targetBeams targetId
  targetReactAt targetTeam targeting targets task team techUnlocked terminalTurn testHazardOrder tilt time
  total totals travelling type unitId unitType units unknown unlocked until urgentOrder usa
  useDefaultCondition value vehicle vehicleId vehicles via victory visionRange waiting waves waypointAt
  weaponRaised weight wing wreck wrecks zoneId zones
`;

/**
 * These words are joined with the other two blocks and split at whitespace, so rows and blocks
 * carry no meaning and no entry can contain a space. A word that stands in two blocks, as
 * navigationProfile does, counts once because a Set gathers them. The blocks begin and end with
 * line breaks, and without the trim the split would add an empty word at either end. The finished
 * list is sorted, so a word added here shifts the position of those that sort after it, wherever
 * it is written.
 */
const KINDS = `
  antitank_vehicle approach_armor armor_charge_planted armor_cover_intercepted artillery_ceasefire
  artillery_zones_set awaiting_relief barracks_capture barracks_destroyed battle_started capture_state
  combat_drone cover_reload cover_saved crawl_to_cover crawler_round defend_fire defend_hold defend_move
  defend_probe defend_reload defense_bombardment defense_cannon demolition_installing demolition_planted
  deployment_complete deployment_started deployment_target drone_bomb engineer_arrived engineer_lost
  engineer_waiting era_supply_reverted era_unlocked field_engineer finale_started fire_complete
  fire_duplicate fire_point forces_redistributed formation_arrived formation_count formation_goal
  formation_march formation_merged front_defense infantry_crushed joint_defense joint_defense_deployed
  lab_battery lab_cannon lab_reload left_flank machine_sniper match_finished micro_missile middle_east
  missile_intercepted observe_and_fire officer_assigned officer_relieved patrol_explore patrol_return
  peek_left peek_right personal_formation plant_armor_charge player_departed point_defense
  recon_aircraft_requested recon_drone recon_unavailable recon_vehicle reinforcement_arrived
  reinforcement_merged reinforcement_promoted rejoin_armor research_destroyed research_interrupted
  research_occupied rest_by_armor return_station right_flank rocket_batch rocket_order_queued rocket_queued
  rocket_relocated rocket_relocating rocket_retargeted rocket_salvo_complete rocket_salvo_interrupted
  rocket_salvo_started rocket_unavailable scout_dispatched scout_relief_complete scouts_dropped
  scouts_landed search_contact shield_impact small_missile squad_probe squad_support support_deployed
  support_upgraded unit_damaged unit_destroyed unit_evading vehicle_mg waiting_position weapon_fired
  withdraw_after_grenade
`;

/** What is sent beside the battle; parts of ids, designations, tables and modules. */
const OTHERS = `
  schemaVersion engineVersion navigationProfile state graphs key width height weights routes
  - 0: 1970 1: 2030 : :panic A E F R T _ _owner_ _player_ _supply_ anchor: arrival_ arrival_enemy_ base:
  base_ battery- battery_ detachment_ e2030_ empty-fort enemy_ enemy_group_ eng_ flight_ front: lab_
  mobile-reserved officer_ retreat-pincer rocket-area salvo_ scout_ sector_ unit_ wing_ 04A 2S19M2 2S3 99A
  9P133 AML-90 AMX-10RC Abbot BMP-1 BMP-2 BMP-3 BRDM-2 BRM-3K CAESAR F-15SA F-22 F-4E F-5E J-20 J-7 M109
  M109A7 M1127 M113 M1134 M114 M1A1 M1A2 M2A4 M48A5 M60A1 MiG-21 NAMICA PHL191 PLZ05 PzH2000 Rafale Su-57
  T-55 T-62 T-64A T-80BVM T-90M T-90S TOPAS Typhoon ARTILLERY_RADIUS BASES CAPABILITIES CAPTURE_RADIUS
  CAPTURE_SECONDS CELL COMMANDS DOG DRONE EXPANSION FACTIONS FLEET FUTURE_COLORS HEIGHT LABORATORY
  LAB_HEALTH MINES PERSONAS PI REINFORCEMENT_INTERVALS RESEARCH_SECONDS ROCKET_DURATION ROCKET_RADIUS
  ROCKET_RELOAD ROCKET_ROUNDS SCALE SETTINGS SPECIAL SQRT2 SUPPORT_SPACING T1 T2 T3 UNIT_TYPES WEAPONS WIDTH
  OrvaneRiVo OrvaneRiVoAirlift OrvaneRiVoAirshow OrvaneRiVoCombat OrvaneRiVoCoordination OrvaneRiVoDefense
  OrvaneRiVoDesignModel OrvaneRiVoFormations OrvaneRiVoMarkers OrvaneRiVoMiniatures
  OrvaneRiVoMobileNavigation OrvaneRiVoMobilePhysics OrvaneRiVoModern OrvaneRiVoNavigationTests
  OrvaneRiVoNetworkModel OrvaneRiVoOpponent OrvaneRiVoPersonal OrvaneRiVoPersonalTactics OrvaneRiVoPhysics
  OrvaneRiVoProjectiles OrvaneRiVoRenderOptions OrvaneRiVoSettings OrvaneRiVoSpatial OrvaneRiVoTactics
  OrvaneRiVoTerrain OrvaneRiVoZones Airlift Enemy Graph Physics Tactical Zones 保持 停火 分散 列队 单列 口袋
  尖刺 并行 强盾 火炮 疯了 联排 联防 聚集 运动 避战 震慑 THREE BoxGeometry BufferAttribute BufferGeometry
  CanvasTexture CircleGeometry Color ConeGeometry CylinderGeometry DodecahedronGeometry ExtrudeGeometry
  Group IcosahedronGeometry Matrix4 Mesh MeshBasicMaterial MeshStandardMaterial Shape SphereGeometry
  TorusGeometry Vector3 a b d f g h r t v w x y z
`;

/** Every name that a member of a battle may have when it moves to another machine. */
export const OrvaneRiVoStateFields: readonly string[] = Object.freeze(
  [...new Set([MEMBERS, KINDS, OTHERS].join(' ').trim().split(/\s+/))].sort(),
);
